// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { ApiError } from '@/lib/api/api-error';
import { requestEarly, takeEarlyResponse } from '@/lib/api/early-responses';
import { reloadChannels } from '@/store/conversations/channels';
import { lastViewOf, saveCurrentView } from '@/store/conversations/last-view';
import { applyContext } from '@/store/place/context';
import { saveLastView } from '@/store/place/saved-views';
import { AGENT, channel, ME, TestService } from '@/store/testing/service';
import { agent } from '@/store/testing/workspace';
import { getApi, getState, setState, subscribeStore } from '../state';
import { flushDeferred, whenWorkspaceReady } from './deferred';
import { loadWorkspace, resetToPersonalContext, resetWorkspaceLoading } from './workspace';

const orgs = ['nord', 'sued'].map((id) => ({ id, name: id, slug: id, role: 'member' as const }));
/**
 * Has three states: undefined before a context is set, null for the personal one, otherwise the id
 * of the organisation.
 */
let context: string | null | undefined;
let service: TestService;

/**
 * Acts as a fresh sign-in. Besides running before each test, it is called within one to let the
 * next person sign in, so it also has to clear the stored views and the loading state.
 */
function enterService(): void {
  localStorage.clear();
  context = undefined;
  service = new TestService();
  resetWorkspaceLoading();
  Object.assign(getApi()!, {
    setContext: (org: string | null | undefined) => {
      context = org;
    },
    contextHeaderValue: () => (context === undefined ? undefined : (context ?? 'personal')),
    listOrgs: async () => orgs,
    // Never reports a connection, so nothing is caught up through the live socket unless a test
    // replaces this.
    connect: () => () => {},
    getProfile: async () => ({ user: { id: ME }, current_org_id: 'nord' }),
    listModules: async () => [],
    listMcpServers: async () => [],
    claudeStatus: async () => ({ state: 'not_connected' }),
    codexStatus: async () => ({ state: 'not_connected' }),
    getBadge: async () => 0,
  });
}
beforeEach(enterService);

test('late responses of the previous organisation don’t affect the next one', async () => {
  const slow = service.hold('listChannels');
  const first = loadWorkspace();
  // Waits until the first load has asked for its channels, so that it has already chosen its
  // context before the stored one changes to `sued`.
  const held = await slow;
  localStorage.setItem(`bolm.context.v1:${ME}`, 'sued');
  service.channels = [channel('south')];
  await loadWorkspace();
  // The first load gets its answer only after the second has finished. It must notice that it is
  // outdated and change neither the context nor the channels.
  held.answer();
  await first;
  expect(getState().contextOrgId).toBe('sued');
  expect(getState().channels.map((each) => each.id)).toEqual(['south']);
});

test('after an organisation refuses the person, another context opens where they left off', async () => {
  const end = subscribeStore(saveCurrentView);
  service.channels = [channel('general'), channel('own')];
  // Only the personal context has a saved view. `nord` has none and opens `general`, and saving
  // views there must not overwrite the personal one.
  saveLastView(ME, 'personal', lastViewOf({ ...getState(), activeChannelId: 'own' }, Date.now()));
  await loadWorkspace();
  expect(getState()).toMatchObject({ contextOrgId: 'nord', activeChannelId: 'general' });
  await resetToPersonalContext();
  end();
  expect(getState()).toMatchObject({ contextOrgId: null, activeChannelId: 'own' });
});

test('an organisation’s refusal of one person doesn’t affect the next one who signs in', async () => {
  await loadWorkspace();
  // The profile request never settles, so this reset stays unfinished while the next person signs
  // in.
  Object.assign(getApi()!, { getProfile: () => new Promise(() => {}) });
  void resetToPersonalContext();
  enterService();
  await loadWorkspace();
  expect(getState().contextOrgId).toBe('nord');
  // The next person's own refusal must still be handled. It would be ignored if the unfinished
  // reset of the first person still counted as running.
  await resetToPersonalContext();
  expect(getState()).toMatchObject({ contextOrgId: null, loadError: null });
});

test('if the profile can’t be loaded, the context stays the same', async () => {
  // Differs from `nord`, which the profile would have named, so a fallback to another context
  // would show.
  applyContext('sued');
  Object.assign(getApi()!, { getProfile: () => Promise.reject(new ApiError(500, 'broken', '/profile')) });
  await loadWorkspace();
  expect(getState().contextOrgId).toBe('sued');
});

test('if the profile request timed out, early requests that still hang are sent again', async () => {
  // The request sent early hangs forever. The stub is needed only while it is sent.
  vi.stubGlobal('fetch', () => new Promise(() => {}));
  requestEarly('/channels', {});
  vi.unstubAllGlobals();
  Object.assign(getApi()!, {
    getProfile: () => Promise.reject(new ApiError(0, 'timed out', '/profile')),
    // Takes the early response if there still is one, and would then hang with it. The list
    // arrives only if the failed profile request has led to the early responses being dropped.
    listChannels: async () =>
      takeEarlyResponse('/channels', { method: 'GET', headers: {} }) ?? [channel('general')],
  });
  await loadWorkspace();
  expect(getState().channels).toHaveLength(1);
});

test('an action that waits for the workspace runs only after a context switch has ended', async () => {
  const action = vi.fn();
  setState({ switchingTo: 'sued' });
  whenWorkspaceReady(action);
  await loadWorkspace();
  expect(action).not.toHaveBeenCalled();
  setState({ switchingTo: null });
  // `startSession` would subscribe this to the store. It doesn't run here, so the test calls it
  // after the switch has ended.
  flushDeferred();
  expect(action).toHaveBeenCalledOnce();
});

test('a reload keeps unsent messages, and marks nothing as read while the window has no focus', async () => {
  const pending = [
    { tempId: 'tmp-1', channelId: 'general', threadRootId: null, content: 'Hi', failed: true },
  ];
  service.channels = [channel('general', { unread_count: 2 })];
  setState({ pending, focused: false });
  await loadWorkspace();
  expect(getState().pending).toEqual(pending);
  expect(getState().channels[0]?.unread_count).toBe(2);
  expect(service.count('markRead')).toBe(0);
});

test('changes between the workspace load and the opening of the live socket aren’t missed', async () => {
  let report: (conn: 'live') => void = () => {};
  Object.assign(getApi()!, {
    connect: (_event: unknown, state: typeof report) => {
      report = state;
      return () => {};
    },
  });
  const held = service.hold('listMessages');
  // Finishes although the messages are still held back, so the workspace doesn't wait for them.
  await loadWorkspace();
  // The response with the channel's messages hasn't arrived yet, but it doesn't contain the next message.
  const page = await held;
  const missed = service.write({ channel_id: 'general' });
  service.channels = [channel('general'), channel('new')];
  // The socket opens before the outdated page arrives. The message written in between must be
  // fetched and must also survive that page, and the channels are loaded again to find `new`.
  report('live');
  page.answer();
  await vi.waitFor(() => expect(getState().lists.general?.items.map((each) => each.id)).toContain(missed.id));
  expect(getState().channels.map((each) => each.id)).toEqual(['general', 'new']);
});

test('agents that couldn’t be loaded are loaded when the live socket opens', async () => {
  const held = service.hold('listAgents');
  Object.assign(getApi()!, {
    connect: (_event: unknown, report: (conn: 'live') => void) => {
      // Reported during the call itself, before the caller has the function that closes the
      // connection.
      report('live');
      return () => {};
    },
  });
  const loading = loadWorkspace();
  (await held).fail(503);
  // Replaced right after the failure, before any other code can run, so that the next request for
  // the agents succeeds.
  Object.assign(getApi()!, { listAgents: async () => [agent(AGENT)] });
  await loading;
  await vi.waitFor(() => expect(getState()).toMatchObject({ agents: [{}], loadError: null }));
});

test('a reload without the profile still knows the person and opens where they left off', async () => {
  service.channels = [channel('general'), channel('random')];
  Object.assign(getApi()!, { listHumans: async () => [{ user_id: ME, name: 'Mira' }] });
  await loadWorkspace();
  saveLastView(ME, 'nord', lastViewOf({ ...getState(), activeChannelId: 'random' }, Date.now()));
  Object.assign(getApi()!, { getProfile: () => Promise.reject(new ApiError(500, 'broken', '/profile')) });
  // Without a profile the id of the person has to come from the earlier load. Both the `is_me`
  // mark and the key of the saved view depend on it.
  await loadWorkspace();
  expect(getState().humans).toMatchObject([{ user_id: ME, is_me: true }]);
  expect(getState().activeChannelId).toBe('random');
});

test('if the channels are loaded only later, the one where the person left off opens', async () => {
  // This first load establishes the person and the context under which the view is saved.
  await loadWorkspace();
  saveLastView(ME, 'nord', lastViewOf({ ...getState(), activeChannelId: 'random' }, Date.now()));
  const held = service.hold('listChannels');
  const loading = loadWorkspace();
  (await held).fail(503);
  await loading;
  // The failed load couldn't open a channel. The saved view must therefore still be applied when
  // the channels arrive this way, instead of the first channel being opened.
  await reloadChannels();
  expect(getState().activeChannelId).toBe('random');
});

test('the messages of the last channel are requested together with the channels, and only once', async () => {
  saveLastView(ME, 'nord', lastViewOf({ ...getState(), activeChannelId: 'random' }, Date.now()));
  const channels = service.hold('listChannels');
  const load = loadWorkspace();
  const held = await channels;
  const asked = () => service.calls.filter(([name]) => name === 'listMessages').map(([, id]) => id);
  // The channels haven't been answered yet, so the id can come only from the saved view.
  expect(asked()).toEqual(['random']);
  held.answer();
  await load;
  expect(getState().activeChannelId).toBe('random');
  // Opening the channel uses the request already sent instead of making a second one.
  expect(asked()).toEqual(['random']);
});
