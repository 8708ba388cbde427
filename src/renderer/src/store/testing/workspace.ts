/*
 * Builds records with sensible defaults and sets up a workspace that looks already loaded, with
 * the general channel open. `openWorkspace` replaces the global bridge, client and state, so tests
 * call it before the code that they check, and it returns the mocks whose calls they can inspect.
 * In each helper, the given fields override the defaults.
 */
import type { BolmBridge } from '@shared/bolm-bridge';
import { vi } from 'vitest';
import type { ApiClient } from '@/lib/api/api-client';
import type { Agent } from '@/lib/records/agents';
import type { Message } from '@/lib/records/messages';
import type { RunInfo } from '@/lib/records/runs';
import { INITIAL_APP_STATE, setApi, setBridge, setState } from '../state';
import type { AppState } from '../types';
import { at, channel, ME, OTHER } from './service';

export const agent = (id: string, fields: Partial<Agent> = {}): Agent => ({
  id,
  name: id,
  slug: id,
  is_active: true,
  status: { state: 'idle' },
  ...fields,
});

export const run = (id: string, fields: Partial<RunInfo> = {}): RunInfo => ({
  run_id: id,
  agent_id: 'a-1',
  status: 'running',
  started_at: at(1),
  ...fields,
});

let written = 0;

/** Returns a message with a new id, because the page remembers across tests which ones it has seen. */
export const message = (fields: Partial<Message> = {}): Message => {
  // The first message is `new-1`, 1001 seconds after the start of the test's time (00:16:41), and
  // so later than the first thousand messages of a `TestService` with default times.
  written++;
  return {
    id: `new-${written}`,
    channel_id: 'general',
    author: { type: 'user', id: OTHER, name: 'Jonas' },
    content: 'Hallo',
    created_at: at(1000 + written),
    ...fields,
  };
};

/** Sets up a loaded workspace. The API client has only the given methods and a few basic ones. */
export function openWorkspace(api: Partial<ApiClient> = {}, state: Partial<AppState> = {}) {
  const notify = vi.fn(async () => true);
  const notifyClear = vi.fn(async () => 0);
  const setBadge = vi.fn(async (count: number) => count);
  const overlay = { run: vi.fn(), status: vi.fn(), setContext: vi.fn(), message: vi.fn() };
  setBridge({ notify, notifyClear, setBadge, overlay, flushStorage() {} } as unknown as BolmBridge);
  const markRead = vi.fn(async () => undefined);
  const quiet = {
    contextHeaderValue: () => undefined,
    send: () => {},
    setContext: () => {},
    unreadConversations: async () => 0,
  };
  // `api` is spread last, so a test's own method replaces a default. If it includes `markRead`,
  // the client uses that one and the returned mock records no calls.
  setApi({ ...quiet, markRead, ...api } as unknown as ApiClient);
  setState({
    ...INITIAL_APP_STATE,
    phase: 'ready',
    loading: false,
    profile: { user: { id: ME, email: 'mira@example.com' } },
    channels: [channel('general'), channel('random')],
    activeChannelId: 'general',
    ...state,
  });
  return { notify, notifyClear, setBadge, overlay, markRead };
}
