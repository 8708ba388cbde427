import type { CapsuleMode } from '@shared/capsule/shape';
import type { CapsuleStep } from '@shared/capsule/step';

/** A finished agent stays in sight this long. */
const LINGER_MS = 4000;
const STOPPED_LINGER_MS = 2500;
/** An agent without steps has left, unless its status says that it is busy. */
export const QUIET_MS = 3 * 60_000;
export const STALE_MS = 15 * 60_000;

/** One agent at work on this computer; every time is in ms since 1970. */
export interface CapsuleSession {
  agentId: string;
  name: string;
  runIds: string[];
  startedAt: number;
  /** When it took its place: it keeps that with the next task too, unless it has left in between. */
  cameAt: number;
  /** The latest step or sign of life. */
  lastAt: number;
  steps: number;
  step: CapsuleStep;
  /** When it disappears; null while it is at work. */
  endsAt: number | null;
  /** The person pressed Stop and nobody has answered yet. */
  stopping: boolean;
  stoppedAt: number | null;
  stopError: string | null;
}

/** Replaced, never changed: whatever changes nothing gives the same state back. */
export interface CapsuleState {
  /** The one with the latest step comes first. */
  sessions: readonly CapsuleSession[];
  mode: CapsuleMode;
  listOpen: boolean;
}

interface StepReport {
  agentId: string;
  name: string;
  runId: string | null;
  step: CapsuleStep;
  /** False for what is no step of its own, such as a run after its approval. */
  count?: boolean;
}

/** Whether an agent's status says that it works or waits. */
type Busy = (agentId: string) => boolean;

export const EMPTY_STATE: CapsuleState = { sessions: [], mode: 'expanded', listOpen: false };

export const isLive = ({ endsAt }: CapsuleSession): boolean => endsAt === null;

/** An agent whose session has ended starts a new one. */
export function noteStep(state: CapsuleState, report: StepReport, now: number): CapsuleState {
  const { agentId, name, runId, step, count = true } = report;
  const found = state.sessions.find((session) => session.agentId === agentId);
  const old = found && isLive(found) ? found : null;
  const runIds = old?.runIds ?? [];
  const session: CapsuleSession = {
    agentId,
    startedAt: now,
    cameAt: found?.cameAt ?? now,
    endsAt: null,
    stopping: false,
    stoppedAt: null,
    stopError: null,
    ...old,
    name: name || old?.name || '…',
    runIds: runId && !runIds.includes(runId) ? [...runIds, runId] : runIds,
    lastAt: now,
    steps: (old?.steps ?? 0) + (count ? 1 : 0),
    step: reduced(step),
  };
  return { ...state, sessions: [session, ...state.sessions.filter((other) => other.agentId !== agentId)] };
}

const reduced = ({ kind, target, keys }: CapsuleStep): CapsuleStep => ({
  kind,
  ...(target && { target }),
  ...(keys?.length && { keys }),
});

/** A run that the session has never seen ended elsewhere. */
export function endRun(state: CapsuleState, agentId: string, runId: string | null, now: number) {
  return changeSession(state, agentId, (session) => {
    const elsewhere = runId && session.runIds.length > 0 && !session.runIds.includes(runId);
    if (!isLive(session) || elsewhere) return session;
    return { ...session, endsAt: now + LINGER_MS, stopping: false };
  });
}

export const markStopping = (state: CapsuleState, agentId: string): CapsuleState =>
  changeSession(state, agentId, (session) => ({ ...session, stopping: true, stopError: null }));

export function markStopResult(
  state: CapsuleState,
  agentId: string,
  ok: boolean,
  error: string | null,
  now: number,
): CapsuleState {
  return changeSession(state, agentId, (session) => {
    if (!ok) return { ...session, stopping: false, stopError: error || 'error' };
    const endsAt = Math.min(session.endsAt ?? Number.POSITIVE_INFINITY, now + STOPPED_LINGER_MS);
    return { ...session, stopping: false, stopError: null, stoppedAt: now, endsAt };
  });
}

/** A sign of life that is no step. */
export const touch = (state: CapsuleState, agentId: string, now: number): CapsuleState =>
  changeSession(state, agentId, (session) => ({ ...session, lastAt: now }));

/** Nobody needs to answer that any more, however it ended; until its next step the agent is at work. */
export const endQuestion = (state: CapsuleState, agentId: string, question: CapsuleStep): CapsuleState =>
  changeSession(state, agentId, (session) =>
    session.step === question ? { ...session, step: { kind: 'other' } } : session,
  );

/** Keeps those that are done in their places, as long as there is somebody to stop beside them. */
export function keepPlaces(state: CapsuleState, now: number): CapsuleState {
  const { sessions } = state;
  if (sessions.every(isLive) || !sessions.some(isLive)) return state;
  const kept = ({ endsAt }: CapsuleSession) => endsAt && Math.max(endsAt, now + LINGER_MS);
  return { ...state, sessions: sessions.map((session) => ({ ...session, endsAt: kept(session) })) };
}

/** Drops those whose time is up. The next agent after the last one finds the capsule as it is at first. */
export function prune(state: CapsuleState, now: number, busy: Busy = () => false): CapsuleState {
  const sessions = state.sessions.filter(({ agentId, endsAt, lastAt }) => {
    if (endsAt !== null) return now < endsAt;
    const quiet = now - lastAt;
    return quiet < STALE_MS && (quiet < QUIET_MS || busy(agentId));
  });
  if (sessions.length === state.sessions.length) return state;
  return sessions.length > 0 ? { ...state, sessions } : { ...EMPTY_STATE };
}

/** When `prune` can change something next, if nobody's status changes before. */
export function nextChangeAt({ sessions }: CapsuleState, busy: Busy = () => false): number | null {
  const times = sessions.map(
    ({ agentId, endsAt, lastAt }) => endsAt ?? lastAt + (busy(agentId) ? STALE_MS : QUIET_MS),
  );
  return times.length > 0 ? Math.min(...times) : null;
}

function changeSession(
  state: CapsuleState,
  agentId: string,
  change: (session: CapsuleSession) => CapsuleSession,
): CapsuleState {
  const sessions = state.sessions.map((session) => (session.agentId === agentId ? change(session) : session));
  return sessions.some((session, index) => session !== state.sessions[index])
    ? { ...state, sessions }
    : state;
}
