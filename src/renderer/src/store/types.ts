import type { RunErrorsState } from 'bolm-ui/runs/run-errors';
import type { ApiError } from '@/lib/api/api-error';
import type { ConnState } from '@/lib/api/live-socket';
import type { Agent } from '@/lib/records/agents';
import type { BoardCard } from '@/lib/records/board';
import type { McpServer } from '@/lib/records/mcp-servers';
import type { Attachment, Channel, LabelInfo, Message, ThreadItem } from '@/lib/records/messages';
import type { ModuleLook } from '@/lib/records/modules';
import type { Human, Org, Profile } from '@/lib/records/people';
import type { RunInfo, RunStep, Situation } from '@/lib/records/runs';
import type { RuntimeStatus } from '@/lib/records/runtimes';
import type { MainViewFlags } from './main-views';

export type SessionPhase = 'boot' | 'nosession' | 'unverified' | 'ready';

interface ErrorOrigin {
  status: number;
  path: string;
}

export interface MessageList {
  items: Message[];
  loading: boolean;
  hasMore: boolean;
  /** Whether there are newer messages than those in the list. Live messages aren't added to it then. */
  hasNewer?: boolean;
  /** Whether live messages may have been missed since the list was loaded. It is reloaded when it is next shown. */
  stale?: boolean;
  error: string | null;
  errorAt?: ErrorOrigin;
}

export interface PendingSend {
  tempId: string;
  /** The channel's organisation, or null for the personal context. Unsent messages of all contexts share one list. */
  orgId?: string | null;
  channelId: string;
  threadRootId: string | null;
  content: string;
  attachments?: Attachment[];
  meta?: Record<string, unknown>;
  failed: boolean;
  error?: string;
}

export type PanelKind = 'thread' | 'profile' | 'run' | 'members' | 'activity' | 'preview' | 'area';

export interface PanelRef {
  kind: PanelKind;
  id: string;
}

export interface NewAgentPrefill {
  name?: string;
  job?: string;
  instructions?: string;
  runtime?: string;
  color?: string;
  modules?: readonly string[];
  setup?: { actionId: string; channelId: string };
}

/** `n` increases with every request, so that a repeated request is recognised as a new one. */
export type AgentColRequest =
  | { kind: 'agent'; id: string; page?: string; versionId?: string; n: number }
  | { kind: 'new'; prefill?: NewAgentPrefill; n: number };

interface MessageFocus {
  channelId: string;
  messageId: string;
  seq: number;
}

interface ReplyFocus extends MessageFocus {
  threadRootId: string;
}

export type BoardCardTarget = { cardId: string; card: BoardCard } | { eventSessionId: string };

export interface ThreadList {
  items: ThreadItem[];
  total: number;
  loaded: boolean;
  loading: boolean;
  error: string | null;
  errorAt?: ErrorOrigin;
  hasMore: boolean;
  missing: boolean;
  labels: LabelInfo[];
  filter: string | null;
  picked?: string[];
  labelsRev?: number;
}

export interface ActivityPage {
  items: RunInfo[];
  loading: boolean;
  hasMore: boolean;
  error: string | null;
  errorAt?: ErrorOrigin;
  missing: boolean;
  cursor: { at: string; id: string } | null;
}

export interface ContextUnread {
  unread: number;
  notify: number;
}

type ById<T> = Readonly<Record<string, T>>;

export interface McpAssign {
  serverId: string;
  mode: 'afterConnect' | 'manage';
}

/** The page's whole workspace state. Replaced on every write, never changed in place. */
export interface AppState extends MainViewFlags {
  phase: SessionPhase;
  profile: Profile | null;
  orgs: Org[];
  /** Null is the personal context. */
  contextOrgId: string | null;
  switchingTo: string | null;
  loading: boolean;
  agents: Agent[];
  humans: Human[];
  channels: Channel[];
  loadError: ApiError | null;
  activeChannelId: string | null;
  /** The agent whose first conversation is being created. An empty conversation covers the previous view until then. */
  awaitedAgentId: string | null;
  lists: ById<MessageList>;
  threads: ById<MessageList>;
  pending: PendingSend[];
  openThreadId: string | null;
  profileAgentId: string | null;
  agentCol: AgentColRequest | null;
  /** Channel id → agent id → when the typing indicator expires, in ms since the epoch. */
  typing: ById<ById<number>>;
  /** `<channel id>|<agent id>` → thread root of the latest typing event, or null for the channel itself. */
  typingThread: ById<string | null>;
  pulses: ById<number>;
  conn: ConnState;
  claude: RuntimeStatus | null;
  codex: RuntimeStatus | null;
  focused: boolean;
  activity: ById<ActivityPage>;
  moduleNames: ById<string>;
  moduleIcons: ById<ModuleLook>;
  focusMessage: MessageFocus | null;
  mcpServers: McpServer[] | null;
  /** The request for the dialog that asks which agents may use an MCP server. */
  mcpAssign: McpAssign | null;
  focusReply: ReplyFocus | null;
  boardCard: BoardCardTarget | null;
  boardMatter: string | null;
  /** The direct conversation that is open beside the board. */
  boardTalkId: string | null;
  boardCards: BoardCard[];
  threadList: ThreadList;
  runErrors: RunErrorsState<Channel, Message>;
  steps: ById<RunStep[]>;
  runInfo: ById<RunInfo>;
  fullSteps: ById<'loading' | 'done' | 'error'>;
  runPanelId: string | null;
  membersChannelId: string | null;
  activityAgentId: string | null;
  previewPanelId: string | null;
  areaPanel: string | null;
  panelBack: PanelRef[];
  situations: ById<Situation>;
  contextUnread: ById<ContextUnread>;
  goneFiles: { messages: ById<true>; attachments: ById<true> };
  settingsOpen: string | null;
  settingsRestore: string | null;
}
