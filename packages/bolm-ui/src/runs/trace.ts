interface RunTrigger {
  title: string;
  [field: string]: unknown;
}

/** The service's record of a run. Fields that it left out are filled in. */
export interface RunRecord {
  run_id: string;
  agent_id: string;
  source: string;
  status: string;
  trigger: RunTrigger | null;
  started_at: string | null;
  finished_at: string | null;
  error: string | null;
  posted: { channel_id: string | null; thread_root_id: string | null }[];
  session_id: string | null;
  steps_count: number;
  channel_id: string | null;
  thread_root_id: string | null;
  chain_id: string | null;
  hop: number | null;
}

/** A step as received. Its other fields depend on its kind. */
export interface TraceStep {
  run_id: string;
  seq: number;
  at: string;
  agent_id: string;
  channel_id: string | null;
  thread_root_id: string | null;
  kind?: string;
  [field: string]: unknown;
}

interface Lasting {
  id: string;
  startedAt: number;
  /** Missing while the item is in progress. */
  endedAt?: number;
}

interface ThoughtItem extends Lasting {
  type: 'thought';
  text: string;
}

export interface ToolItem extends Lasting {
  type: 'tool';
  tool: string;
  title: string;
  module: string | null;
  /** Missing until there is a result. */
  ok?: boolean;
  result: string;
}

/** A status line from the service, or a message that arrived while the agent worked. */
interface NoteItem {
  type: 'status' | 'interject';
  id: string;
  at: number;
  text: string;
  messageId: string | null;
}

export type TraceItem = ThoughtItem | ToolItem | NoteItem;

export type RunPhase = 'starting' | 'thinking' | 'working' | 'waiting' | 'answering' | 'ended';

export interface RunTrace {
  runId: string;
  agentId: string;
  channelId: string | null;
  threadRootId: string | null;
  startedAt: number;
  /** Missing while the run is in progress. */
  endedAt?: number;
  /** False for a run that failed. */
  ok: boolean;
  stopped: boolean;
  phase: RunPhase;
  items: TraceItem[];
  /** The run that passed its work on to this one. */
  parentRunId?: string;
  info: RunRecord | null;
  trigger: RunTrigger | null;
}

export type RunTraces = ReadonlyMap<string, RunTrace>;

export const isNote = (item: TraceItem): item is NoteItem =>
  item.type === 'status' || item.type === 'interject';

export const isOpenTrace = (trace: Pick<RunTrace, 'endedAt'>): boolean => trace.endedAt === undefined;

/** Counts thoughts and tool calls. Status lines and messages aren't steps. */
export const stepCount = (trace: Pick<RunTrace, 'items'>): number =>
  trace.items.filter((item) => !isNote(item)).length;
