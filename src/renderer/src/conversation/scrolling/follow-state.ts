/** The person's position in a list that grows at its end, and how much has arrived below it. */
export interface FollowState {
  /** Whether the person is at the end of the loaded messages. */
  atEnd: boolean;
  /** Whether the end is more than half a viewport away. The button to it is then shown even without new messages. */
  far: boolean;
  /** Whether the button that leads to the newest message is shown. */
  visible: boolean;
  unread: number;
  /** The newest message; null if there is none, or while newer pages are missing. */
  lastId: string | null;
}

interface FollowItem {
  id: string;
  mine: boolean;
}

/** Within this distance from its end, the list follows new messages. */
export const END_PX = 15;

const settled = (state: FollowState, newer: boolean): FollowState => ({
  ...state,
  visible: newer || (!state.atEnd && (state.far || state.unread > 0)),
});

const changed = (before: FollowState, after: FollowState): FollowState =>
  (Object.keys(after) as (keyof FollowState)[]).every((field) => before[field] === after[field])
    ? before
    : after;

export const startFollow = (lastId: string | null): FollowState => ({
  atEnd: true,
  far: false,
  visible: false,
  unread: 0,
  lastId,
});

export function followItems(state: FollowState, items: readonly FollowItem[], newer: boolean): FollowState {
  // While newer pages are missing, messages loaded below are not new, and the number of new ones is unknown.
  const lastId = newer ? null : (items.at(-1)?.id ?? null);
  const known = items.findLastIndex((item) => item.id === state.lastId);
  // If the last known message is missing, the list was replaced, and none of it counts as new.
  const added = known < 0 ? 0 : items.slice(known + 1).filter((item) => !item.mine).length;
  const unread = state.atEnd || newer ? 0 : state.unread + added;
  return changed(state, settled({ ...state, lastId, unread }, newer));
}

export function followScroll(
  state: FollowState,
  distance: number,
  viewport: number,
  newer: boolean,
): FollowState {
  const atEnd = distance <= END_PX;
  const unread = atEnd ? 0 : state.unread;
  return changed(state, settled({ ...state, atEnd, unread, far: distance > viewport / 2 }, newer));
}

export const followEnd = (state: FollowState): FollowState => startFollow(state.lastId);

export const leaveEnd = (state: FollowState): FollowState => ({ ...state, atEnd: false });

/** ⌘↓ on macOS, Ctrl+↓ elsewhere. */
export const isJumpShortcut = (event: KeyboardEvent, mac: boolean): boolean =>
  event.key === 'ArrowDown' &&
  !event.altKey &&
  !event.shiftKey &&
  (mac ? event.metaKey && !event.ctrlKey : event.ctrlKey && !event.metaKey);
