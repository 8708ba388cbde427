// @vitest-environment happy-dom
import { act, cleanup, renderHook } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import type { ApiClient } from '@/lib/api/api-client';
import { ApiError } from '@/lib/api/api-error';
import type { SshKey } from '@/lib/api/ssh-keys';
import { setApi } from '@/store/state';
import { useAgentSshKey } from './use-agent-ssh-key';
import { useSshRepos } from './use-ssh-repos';
import { rotateText, shortFingerprint } from './words';
import '@/lib/texts/provide-all';

// Unmounting also ends the hooks, so that they don't react to events sent by a later test.
afterEach(cleanup);

/**
 * Returns an API method that rejects with this error, whatever it is called with.
 */
const fail = (status: number, message: string) => async () => {
  throw new ApiError(status, message);
};

// Status and message have to match together. A 404 that names the agent comes from a service that
// does know the route, so it has to stay an ordinary error, as does a 500 with the same words.
test.each([
  [404, 'Not Found', true],
  [404, 'Agent not found', false],
  [500, 'Not Found', false],
])('the error %s "%s" means that the service doesn’t support keys: %s', async (status, message, missing) => {
  setApi({ getSshKey: fail(status, message) } as unknown as ApiClient);
  const { result } = renderHook(() => useAgentSshKey('a'));
  // An empty asynchronous `act` lets the pending request settle and the hook render its result.
  await act(async () => {});
  expect(result.current).toMatchObject({ missing, loading: false, info: null });
});

test('an event about the agent’s key reloads it, and a pending load doesn’t undo a change', async () => {
  const key = (public_key: string) => ({ ssh_key: { public_key } as SshKey, providers: {} });
  const getSshKey = vi.fn(async () => key('old'));
  setApi({ getSshKey } as unknown as ApiClient);
  const { result } = renderHook(() => useAgentSshKey('a'));
  await act(async () => {});
  const reportKeyChange = (agent_id: string) =>
    window.dispatchEvent(new CustomEvent('bolm-ssh-key', { detail: { agent_id } }));
  // The event for `b` concerns another agent and must not load anything. The one for `a` starts a
  // load, and `setInfo` stores a newer key before that load has answered.
  await act(async () => {
    reportKeyChange('b');
    reportKeyChange('a');
    result.current.setInfo(key('new'));
  });
  // The first load plus the one for `a`. The second answer still says `old`, so the expectation
  // below fails if a late answer overwrites the change.
  expect(getSshKey).toHaveBeenCalledTimes(2);
  expect(result.current.info?.ssh_key?.public_key).toBe('new');
});

// For `github` the list is requested once and typing only filters it. For `gitlab` the finished
// search is sent to the service as well.
test.each([
  ['github' as const, ['']],
  ['gitlab' as const, ['', 'shop']],
])('repositories of %s are requested with the searches %j', async (provider, expected) => {
  vi.useFakeTimers();
  const asked: string[] = [];
  // A hundred matches, more than the hook returns. The capital letter in `Shop` checks that the
  // search `shop` ignores case.
  const repos = Array.from({ length: 100 }, (_, id) => ({ id: String(id), full_name: `me/Shop-${id}` }));
  setApi({
    listSshRepos: async (_: string, search: string) => {
      asked.push(search);
      // `me/other` is returned for any search, so its absence from the result shows that the hook
      // filters the answer itself.
      return [{ id: 'x', full_name: 'me/other' }, ...repos];
    },
  } as unknown as ApiClient);
  const { result, rerender } = renderHook(({ search }) => useSshRepos(provider, search, true), {
    initialProps: { search: '' },
  });
  // The first request goes out without the delay that applies to typing.
  await act(() => vi.advanceTimersByTimeAsync(0));
  for (const search of ['s', 'sh', 'shop']) {
    rerender({ search });
    // Each pause ends one millisecond before the delay of 300, so `s` and `sh` are replaced before
    // they are sent.
    await act(() => vi.advanceTimersByTimeAsync(299));
  }
  // The missing millisecond completes the delay for `shop`, the only typed search that may reach
  // the service.
  await act(() => vi.advanceTimersByTimeAsync(1));
  // Restored before the expectations, so that a failing one doesn't leave the fake clock to the
  // next test.
  vi.useRealTimers();
  expect(asked).toEqual(expected);
  // The first 60 matches in the order of the answer, with the ids 0 to 59.
  expect(result.current?.repos.map(({ id }) => id)).toEqual(repos.slice(0, 60).map(({ id }) => id));
});

test('long fingerprints are shortened, and the question about a new key names each provider once', () => {
  // Of 43 characters after the prefix, the first 12 and the last 6 remain.
  expect(shortFingerprint(`SHA256:${'a'.repeat(12)}${'b'.repeat(25)}${'c'.repeat(6)}`)).toBe(
    'SHA256:aaaaaaaaaaaa…cccccc',
  );
  // Only 22 characters follow the prefix here, and such a fingerprint stays whole.
  expect(shortFingerprint(`SHA256:${'a'.repeat(22)}`)).toBe(`SHA256:${'a'.repeat(22)}`);
  const registrations = ['github', 'github', 'gitlab'].map((provider) => ({ provider }));
  // GitHub has two registrations but is named once. The surrounding words check the German list,
  // which joins two names with `und`.
  expect(rotateText({ registrations } as SshKey)).toContain('bei GitHub und GitLab und');
});
