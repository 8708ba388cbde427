/*
 * Checks how opening, closing and going back move the side panels, the agent column and the back
 * history through the store. Each test starts from the initial state, drives the panel functions
 * and reads the result from the state or through `currentPanel`.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { Agent } from '@/lib/records/agents';
import {
  closeAreaPanel,
  currentPanel,
  openAgentColumn,
  openAgentPage,
  openPanel,
  openThreadsView,
  panelBack,
  previousPanel,
} from './panels';
import { getState, INITIAL_APP_STATE, setState } from './state';

// `openThreadsView` also loads the thread list, which these tests replace with an empty function.
vi.mock('./inbox/thread-inbox', () => ({ loadThreadList: vi.fn() }));

beforeEach(() => setState(INITIAL_APP_STATE));

const run = (id: string) => ({ kind: 'run' as const, id });
const push = { push: true };

test('reopening a panel from the back history removes it and all later ones from the history', () => {
  openPanel(run('a'));
  openPanel(run('b'), push);
  expect(getState().panelBack).toEqual([run('a')]);
  // The history is [a] with b open. Pushing b gives [a, b], in which a is found at index 0, so
  // everything from there on is cut and the history is empty.
  openPanel(run('a'), push);
  expect(getState().panelBack).toEqual([]);
  expect(currentPanel(getState())).toEqual(run('a'));
});

test('the back history keeps the newest twelve panels, and a panel opened from elsewhere clears it', () => {
  // The first panel has no predecessor, so 14 openings push 0 to 12 while 13 stays open. The limit
  // of twelve then drops 0, which leaves 1 to 12.
  for (let i = 0; i < 14; i++) openPanel(run(`${i}`), push);
  expect(getState().panelBack.map((entry) => entry.id)).toEqual(
    Array.from({ length: 12 }, (_, i) => `${i + 1}`),
  );
  openPanel(run('new'), { push: false });
  expect(getState().panelBack).toEqual([]);
});

test('going back skips panels whose subject no longer exists', () => {
  // Neither the channel `deleted` nor the thread `unloaded` is in the state, so the search from
  // the end passes both and reaches the run. Runs count as existing without a lookup.
  setState({
    agents: [{ id: 'nora' } as Agent],
    runPanelId: 'now',
    panelBack: [run('old'), { kind: 'members', id: 'deleted' }, { kind: 'thread', id: 'unloaded' }],
  });
  expect(previousPanel(getState())).toEqual(run('old'));
  expect(panelBack()).toBe(true);
  expect(currentPanel(getState())).toEqual(run('old'));
  setState({ panelBack: [{ kind: 'profile', id: 'gone' }] });
  expect(previousPanel(getState())).toBeUndefined();
  // With no valid entry left, going back reports false but still empties the history.
  expect(panelBack()).toBe(false);
  expect(getState().panelBack).toEqual([]);
});

test('an activity panel opens in the agent column, and other panels close that column', () => {
  openPanel(run('a'));
  openPanel({ kind: 'activity', id: 'nora' });
  expect(currentPanel(getState())).toBeNull();
  expect(getState().agentCol).toMatchObject({ kind: 'agent', id: 'nora', page: 'activity' });
  openPanel(run('b'));
  expect(getState().agentCol).toBeNull();
});

test('reopening the column of an agent changes nothing, or returns from another page to the first', () => {
  openAgentColumn('nora');
  const first = getState().agentCol;
  openAgentColumn('nora');
  // The same object means that no new request was made, since each one gets a higher `n`.
  expect(getState().agentCol).toBe(first);
  openAgentPage('nora', 'voice');
  openAgentColumn('nora');
  expect(getState().agentCol).toMatchObject({ id: 'nora' });
  expect(getState().agentCol).not.toHaveProperty('page');
});

test('the threads view closes a run panel, but not a preview', () => {
  setState({ runPanelId: 'run' });
  openThreadsView();
  expect(getState().runPanelId).toBeNull();
  // The thread must be null here, because with an open thread the view leaves the run and members
  // panels alone too.
  setState({ previewPanelId: 'page', openThreadId: null });
  openThreadsView();
  expect(getState().previewPanelId).toBe('page');
});

test('closing the panel of one area leaves the panel of another open', () => {
  openPanel({ kind: 'area', id: 'board:7' });
  // The area is compared with its colon, so `files:` doesn't match `board:7` and the panel stays.
  closeAreaPanel('files');
  expect(getState().areaPanel).toBe('board:7');
  closeAreaPanel('board');
  expect(getState().areaPanel).toBeNull();
});
