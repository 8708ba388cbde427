import { getState } from '../state';

type Action = () => void | Promise<void>;

let queue: Action[] = [];
/** False from the start of a workspace load until its first view is open. */
let settled = false;
/** Whether the same person continues in a new session. The actions in `queue` are kept then. */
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
 * Discards the waiting actions of a session that ends, unless it is being renewed. Actions from the sign-in page are
 * kept, because they wait for the next session.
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
 * Runs the waiting actions if the workspace is ready. Called after every write to the store, because a context switch
 * ends later than its load, and an action that switches the context again would be ignored until then.
 */
export function flushDeferred(): void {
  if (!settled || queue.length === 0 || !workspaceReady()) return;
  const actions = queue;
  clearDeferred();
  for (const action of actions) void action();
}
