import type { TextKey } from '@/lib/texts/catalog';

/**
 * The views that can take the channel's place, in the order of the sidebar. Everything that offers, opens,
 * remembers or goes back to one reads this table.
 */
export const MAIN_VIEWS = {
  threads: { flag: 'threadsOpen', icon: 'thread', label: 'threads.open', isPlace: true, wide: false },
  board: { flag: 'boardOpen', icon: 'board', label: 'board.open', isPlace: true, wide: true },
  files: { flag: 'filesOpen', icon: 'file', label: 'files.open', isPlace: true, wide: false },
  memory: { flag: 'memoryOpen', icon: 'memory', label: 'memory.open', isPlace: true, wide: true },
  modules: { flag: 'modulesOpen', icon: 'plug', label: 'arm.open', isPlace: false, wide: true },
} as const satisfies Record<string, MainView>;

interface MainView {
  /** The field of the state that is true while the view is open. */
  flag: string;
  icon: string;
  label: TextKey;
  /** It is remembered and gone back to like a channel. Over any other view the channel stays the place. */
  isPlace: boolean;
  /** It uses the whole width: an open side panel goes. */
  wide: boolean;
}

type Views = typeof MAIN_VIEWS;
export type MainViewId = keyof Views;
export type MainViewFlags = Record<Views[MainViewId]['flag'], boolean>;
/** Where the person can be: in a view that counts as a place, or in the channel. */
export type PlaceView =
  'channel' | { [Id in MainViewId]: Views[Id]['isPlace'] extends true ? Id : never }[MainViewId];

export const MAIN_VIEW_IDS = Object.keys(MAIN_VIEWS) as MainViewId[];

/** All false: the channel shows. */
export const NO_VIEW = Object.fromEntries(
  MAIN_VIEW_IDS.map((id) => [MAIN_VIEWS[id].flag, false]),
) as MainViewFlags;

export const openMainViewId = (state: MainViewFlags): MainViewId | null =>
  MAIN_VIEW_IDS.find((id) => state[MAIN_VIEWS[id].flag]) ?? null;

export const isPlaceView = (view: unknown): view is PlaceView =>
  view === 'channel' || MAIN_VIEW_IDS.some((id) => id === view && MAIN_VIEWS[id].isPlace);

export function placeView(state: MainViewFlags): PlaceView {
  const open = openMainViewId(state);
  return isPlaceView(open) ? open : 'channel';
}
