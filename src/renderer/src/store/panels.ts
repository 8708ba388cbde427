import { loadThreadList } from './inbox/thread-inbox';
import { MAIN_VIEWS, type MainViewId, NO_VIEW } from './main-views';
import { columnHasEdits, leaveColumnForm } from './place/column-form';
import { isPanelFloating } from './place/floating-panel';
import { counters, getState, setState } from './state';
import type { AgentColRequest, AppState, NewAgentPrefill, PanelKind, PanelRef } from './types';

const BACK_STACK_LIMIT = 12;

export interface PanelOptions {
  /** Whether the person can go back to the current panel. By default, they can after a click inside the panel. */
  push?: boolean;
}

/** The state field of each kind of side panel, in the order in which `currentPanel` checks them. */
const PANEL_FIELDS = {
  thread: 'openThreadId',
  profile: 'profileAgentId',
  run: 'runPanelId',
  members: 'membersChannelId',
  activity: 'activityAgentId',
  preview: 'previewPanelId',
  area: 'areaPanel',
} as const satisfies Record<PanelKind, keyof AppState>;

const PANEL_KINDS = Object.keys(PANEL_FIELDS) as PanelKind[];

export const samePanel = (a: PanelRef | null, b: PanelRef | null) => a?.kind === b?.kind && a?.id === b?.id;

export function currentPanel(state: AppState): PanelRef | null {
  for (const kind of PANEL_KINDS) {
    const id = state[PANEL_FIELDS[kind]];
    if (id !== null) return { kind, id };
  }
  return null;
}

let agentColSeq = 0;
const nextAgentCol = () => ++agentColSeq;

/** Sets all panel fields, so that only one panel is open. An agent's activity opens as a page of the agent column. */
function panelFieldsFor(ref: PanelRef | null) {
  const agentCol: AgentColRequest | null =
    ref?.kind === 'activity' ? { kind: 'agent', id: ref.id, page: 'activity', n: nextAgentCol() } : null;
  const panel = agentCol ? null : ref;
  const fields = Object.fromEntries(
    PANEL_KINDS.map((kind) => [PANEL_FIELDS[kind], kind === panel?.kind ? panel.id : null]),
  ) as Record<(typeof PANEL_FIELDS)[PanelKind], string | null>;
  return { ...fields, agentCol };
}

let panelClickInside = false;

/**
 * Tracks whether the current click or key press is inside the side panel. A panel opened from there can lead back to
 * the previous one. The listeners use the capture phase, to run before those of the clicked element.
 */
export function trackPanelClicks(): () => void {
  let reset: ReturnType<typeof setTimeout> | undefined;
  const note = (event: Event) => {
    if (event instanceof KeyboardEvent && event.key !== 'Enter' && event.key !== ' ') return;
    panelClickInside = event.target instanceof Element && event.target.closest('.panel') !== null;
    clearTimeout(reset);
    reset = setTimeout(() => {
      panelClickInside = false;
    }, 0);
  };
  window.addEventListener('click', note, true);
  window.addEventListener('keydown', note, true);
  return () => {
    clearTimeout(reset);
    panelClickInside = false;
    window.removeEventListener('click', note, true);
    window.removeEventListener('keydown', note, true);
  };
}

export function openPanel(ref: PanelRef, options: PanelOptions = {}): void {
  const push = options.push ?? panelClickInside;
  leaveColumnForm(() => {
    counters.navSeq++;
    setState((state) => {
      const current = currentPanel(state);
      if (samePanel(current, ref)) return {};
      const stack = push && current ? [...state.panelBack, current] : [];
      const known = stack.findIndex((entry) => samePanel(entry, ref));
      return {
        ...panelFieldsFor(ref),
        panelBack: (known < 0 ? stack : stack.slice(0, known)).slice(-BACK_STACK_LIMIT),
      };
    });
  });
}

function panelStillValid(state: AppState, { kind, id }: PanelRef): boolean {
  if (kind === 'profile' || kind === 'activity') return state.agents.some((agent) => agent.id === id);
  if (kind === 'members') return state.channels.some((channel) => channel.id === id);
  if (kind === 'thread') return state.threads[id] !== undefined;
  return true;
}

/** Returns the panel to which the back button leads: the last one in the history whose subject still exists. */
export const previousPanel = (state: AppState): PanelRef | undefined =>
  state.panelBack.findLast((entry) => panelStillValid(state, entry));

/** Shows the previous panel. Returns false if there is none. */
export function panelBack(): boolean {
  const state = getState();
  const entry = previousPanel(state);
  if (entry) {
    setState({
      ...panelFieldsFor(entry),
      panelBack: state.panelBack.slice(0, state.panelBack.lastIndexOf(entry)),
    });
  } else if (state.panelBack.length > 0) setState({ panelBack: [] });
  return entry !== undefined;
}

/** Restores the back history that the open panel had when the person was last there. */
export const restorePanelBack = (back: PanelRef[]): void => setState({ panelBack: back });

const noPanel = () => ({ ...panelFieldsFor(null), panelBack: [] });

/**
 * Returns the fields that close a panel which covers the conversation, unless it has unsaved edits. A thread stays,
 * because it is part of the conversation.
 */
export function withoutCover(state: AppState): Partial<AppState> {
  const mayCover = state.agentCol !== null || (currentPanel(state) && state.openThreadId === null);
  return mayCover && !columnHasEdits() && isPanelFloating() ? noPanel() : {};
}

export function closePanel(): void {
  leaveColumnForm(() => {
    counters.navSeq++;
    setState(noPanel());
  });
}

export const openAreaPanel = (area: string, item: string, options?: PanelOptions) =>
  openPanel({ kind: 'area', id: `${area}:${item}` }, options);

export function closeAreaPanel(area?: string): void {
  const open = getState().areaPanel;
  if (open !== null && (area === undefined || open.startsWith(`${area}:`))) closePanel();
}

export const openActivityPanel = (agentId: string, options?: PanelOptions) =>
  openPanel({ kind: 'activity', id: agentId }, options);
export const openPreviewPanel = (previewId: string, options?: PanelOptions) =>
  openPanel({ kind: 'preview', id: previewId }, options);
export const openMembersPanel = (channelId: string, options?: PanelOptions) =>
  openPanel({ kind: 'members', id: channelId }, options);

/** A request without `n`, which `showColumn` adds. */
type ColumnContent = AgentColRequest extends infer Request
  ? Request extends AgentColRequest
    ? Omit<Request, 'n'>
    : never
  : never;

const showColumn = (content: ColumnContent) =>
  leaveColumnForm(() => {
    counters.navSeq++;
    setState({ ...noPanel(), agentCol: { ...content, n: nextAgentCol() } });
  });

export function openAgentColumn(agentId: string): void {
  const open = getState().agentCol;
  if (open?.kind === 'agent' && open.id === agentId && open.page === undefined) return;
  showColumn({ kind: 'agent', id: agentId });
}

export function openAgentPage(
  agentId: string,
  page: string,
  { versionId }: { versionId?: string } = {},
): void {
  showColumn({ kind: 'agent', id: agentId, page, ...(versionId !== undefined && { versionId }) });
}

export function openNewAgent(prefill?: NewAgentPrefill): void {
  showColumn({ kind: 'new', ...(prefill && { prefill }) });
}

export const closeAgentColumn = () => setState({ agentCol: null });

/** Further state that changes when a main view opens. */
const ALONG_WITH: Partial<Record<MainViewId, (state: AppState) => Partial<AppState>>> = {
  threads: ({ openThreadId }) => (openThreadId === null ? { runPanelId: null, membersChannelId: null } : {}),
  board: () => ({ boardMatter: null }),
};

/** Returns the fields that close the side panel but leave the agent column open. */
function withoutSidePanel(): Partial<AppState> {
  const { agentCol: _stays, ...panels } = noPanel();
  return panels;
}

export function openMainView(id: MainViewId): void {
  const { flag, wide } = MAIN_VIEWS[id];
  counters.navSeq++;
  setState((state) => ({
    ...NO_VIEW,
    awaitedAgentId: null,
    ...(wide && withoutSidePanel()),
    ...ALONG_WITH[id]?.(state),
    [flag]: true,
  }));
  if (id === 'threads') void loadThreadList();
}

export const openThreadsView = () => openMainView('threads');
export const openMemoryView = () => openMainView('memory');
export const openBoardView = () => openMainView('board');
export const openModulesView = () => openMainView('modules');

export const clearFocusMessage = () => setState({ focusMessage: null });
