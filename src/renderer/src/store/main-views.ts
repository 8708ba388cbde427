import type { TextKey } from '@/lib/texts/catalog';

/**
 * The views that can replace the channel in the main area, in the order of the sidebar. The search, the history and
 * the saved last view use this table too.
 */
export const MAIN_VIEWS = {
  threads: { flag: 'threadsOpen', icon: 'thread', label: 'threads.open', isPlace: true, wide: false },
  board: { flag: 'boardOpen', icon: 'board', label: 'board.open', isPlace: true, wide: true },
  files: { flag: 'filesOpen', icon: 'file', label: 'files.open', isPlace: true, wide: false },
  memory: { flag: 'memoryOpen', icon: 'memory', label: 'memory.open', isPlace: true, wide: true },
  modules: { flag: 'modulesOpen', icon: 'plug', label: 'arm.open', isPlace: false, wide: true },
} as const satisfies Record<string, MainView>;

interface MainView {
  /** The state field that is true while the view is open. */
  flag: string;
  icon: string;
  label: TextKey;
  /** Whether a restart or a change of context reopens the view. Otherwise, the channel behind it is opened. */
  isPlace: boolean;
  /** Whether the view needs the whole width. Opening it then closes the side panel. */
  wide: boolean;
}

type Views = typeof MAIN_VIEWS;
export type MainViewId = keyof Views;
export type MainViewFlags = Record<Views[MainViewId]['flag'], boolean>;
/** A view that a restart or a change of context can reopen: the channel, or a view with `isPlace`. */
export type PlaceView =
  'channel' | { [Id in MainViewId]: Views[Id]['isPlace'] extends true ? Id : never }[MainViewId];

export const MAIN_VIEW_IDS = Object.keys(MAIN_VIEWS) as MainViewId[];

/** All flags are false, so that the channel is shown. */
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
