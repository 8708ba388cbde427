import type { BolmBridge, BolmConfig } from '@shared/bolm-bridge';
import { emptyRunErrors } from 'bolm-ui/runs/run-errors';
import { useSyncExternalStore } from 'react';
import { createStore } from 'zustand/vanilla';
import type { ApiClient } from '@/lib/api/api-client';
import { NO_VIEW } from './main-views';
import type { AppState, ThreadList } from './types';

export const EMPTY_THREAD_LIST: ThreadList = {
  items: [],
  total: 0,
  loaded: false,
  loading: false,
  error: null,
  hasMore: false,
  missing: false,
  labels: [],
  filter: null,
};

/** The initial state of everything that a workspace load replaces. Each load begins with it. */
export const INITIAL_LOAD_STATE = {
  loading: true,
  agents: [],
  humans: [],
  channels: [],
  loadError: null,
  activeChannelId: null,
  awaitedAgentId: null,
  lists: {},
  threads: {},
  openThreadId: null,
  profileAgentId: null,
  agentCol: null,
  typing: {},
  activity: {},
  focusMessage: null,
  focusReply: null,
  threadList: EMPTY_THREAD_LIST,
  runErrors: emptyRunErrors,
  steps: {},
  runInfo: {},
  fullSteps: {},
  runPanelId: null,
  membersChannelId: null,
  activityAgentId: null,
  previewPanelId: null,
  areaPanel: null,
  panelBack: [],
  situations: {},
  mcpServers: null,
  mcpAssign: null,
} satisfies Partial<AppState>;

export const INITIAL_APP_STATE: AppState = {
  ...INITIAL_LOAD_STATE,
  phase: 'boot',
  profile: null,
  orgs: [],
  contextOrgId: null,
  switchingTo: null,
  // Workspace loads don't reset unsent messages, and `keepUnsent` restores them in the person's next session.
  pending: [],
  typingThread: {},
  pulses: {},
  conn: 'connecting',
  claude: null,
  codex: null,
  focused: true,
  moduleNames: {},
  moduleIcons: {},
  ...NO_VIEW,
  boardCard: null,
  boardMatter: null,
  boardTalkId: null,
  boardCards: [],
  contextUnread: {},
  goneFiles: { messages: {}, attachments: {} },
  settingsOpen: null,
  settingsRestore: null,
};

const store = createStore<AppState>(() => INITIAL_APP_STATE);

export const getState = store.getState;

/** The shortest time between two batched re-renders. When dozens of agents work, the state changes with every frame. */
const FLOOD_GAP_MS = 100;
/** A hidden window gets no animation frames. It mustn't wait longer, because it also renders the window of a call. */
const HIDDEN_MS = 50;

const views = new Set<() => void>();
let holding = false;
let frame = 0;
let pause: ReturnType<typeof setTimeout> | undefined;
let lastHeld = Number.NEGATIVE_INFINITY;

const isWaiting = () => frame !== 0 || pause !== undefined;

function tellViews(): void {
  cancelAnimationFrame(frame);
  clearTimeout(pause);
  frame = 0;
  pause = undefined;
  for (const view of [...views]) view();
}

function awaitFrame(): void {
  pause = undefined;
  frame = requestAnimationFrame(() => {
    lastHeld = performance.now();
    tellViews();
  });
}

store.subscribe(() => {
  if (views.size === 0) return;
  if (!holding) return tellViews();
  if (isWaiting()) return;
  const rest = lastHeld + FLOOD_GAP_MS - performance.now();
  if (document.hidden) pause = setTimeout(tellViews, HIDDEN_MS);
  else if (rest > 0) pause = setTimeout(awaitFrame, rest);
  else awaitFrame();
  // If the window is hidden before the next frame, that frame never comes.
  document.addEventListener('visibilitychange', tellViews, { once: true });
});

function subscribeView(view: () => void): () => void {
  views.add(view);
  return () => views.delete(view);
}

/**
 * Runs `work`, whose writes change the state immediately but re-render the views only with the next frame, and at most
 * ten times a second. Any other write re-renders them immediately.
 */
export function batchRenders(work: () => void): void {
  holding = true;
  try {
    work();
  } finally {
    holding = false;
  }
}

type Patch = Partial<AppState> | ((state: AppState) => Partial<AppState>);

/** Merges the patch into the state. This always creates a new object, so that every write notifies the listeners. */
export function setState(patch: Patch): void {
  store.setState((state) => ({ ...state, ...(typeof patch === 'function' ? patch(state) : patch) }), true);
}

/** The selector must not create a new array or object on each call: React would re-render without end. */
export function useStore<T>(selector: (state: AppState) => T): T {
  return useSyncExternalStore(subscribeView, () => selector(store.getState()));
}

/** Calls the listener after every write, in the order of subscription. Returns the unsubscribe function. */
export const subscribeStore = (listener: () => void): (() => void) => store.subscribe(() => listener());

let api: ApiClient | undefined;
let bridge: BolmBridge | undefined;
let platformConfig: BolmConfig | undefined;

export const getApi = () => api;
export const setApi = (client: ApiClient | undefined) => {
  api = client;
};

export const getBridge = () => bridge;
export const setBridge = (value: BolmBridge | undefined) => {
  bridge = value;
};

export const getPlatformConfig = () => platformConfig;
export const setPlatformConfig = (config: BolmConfig) => {
  platformConfig = config;
};

/**
 * Asynchronous work compares these counters to find out whether it is stale. `loadGeneration` increases when the
 * workspace is loaded or left, `navSeq` when the person navigates.
 */
export const counters = { loadGeneration: 0, navSeq: 0 };
