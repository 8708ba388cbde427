import { getState } from '../state';

type Action = () => void | Promise<void>;

let queue: Action[] = [];
/** False from the start of a workspace load until its start view stands. */
let settled = false;
/** The same person goes on in another session, and so does what waits. */
let renewing = false;

const workspaceReady = () => {
  const { phase, loading, switchingTo } = getState();
  return phase === 'ready' && !loading && switchingTo === null && !renewing;
};

/** Runs the action now, or once the workspace is loaded and no switch is under way. */
export function whenWorkspaceReady(action: Action): void {
  if (workspaceReady()) void action();
  else queue.push(action);
}

export const hasDeferred = () => queue.length > 0;
const clearDeferred = () => {
  queue = [];
};

export const awaitNextSession = () => {
  renewing = true;
};
/**
 * What waited for this session is void, unless the next one is its renewal. What was asked for at the sign-in waits
 * for just that.
 */
export function endDeferred(): void {
  if (!renewing && getState().phase !== 'nosession') clearDeferred();
  renewing = false;
}

export const workspaceUnsettled = () => {
  settled = false;
};
export const workspaceSettled = () => {
  settled = true;
  flushDeferred();
};

/**
 * Also runs after every write of the store: a load that belongs to a context switch ends before the switch
 * does, and an action that switches contexts itself would be refused until then.
 */
export function flushDeferred(): void {
  if (!settled || queue.length === 0 || !workspaceReady()) return;
  const actions = queue;
  clearDeferred();
  for (const action of actions) void action();
}
