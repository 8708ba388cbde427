// @vitest-environment happy-dom
import { renderHook } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { ApiError } from '@/lib/api/api-error';
import type { SshKey } from '@/lib/api/ssh-keys';
import { setApi } from '@/store/state';
import { useKeyChange } from './use-key-change';

/**
 * Only the fingerprint is filled in, because the check below reads nothing else.
 */
const keyOf = (fingerprint: string) => ({ fingerprint }) as SshKey;
const isNew = ({ fingerprint }: SshKey) => fingerprint === 'new';

// The columns are the name, the status of the first failure, the fingerprint that the service then
// reports and the expected number of sends. In the 409 row, the service already reports "new", but
// two sends are expected: a refusal must not lead to the check.
test.each([
  ['isn’t sent again if it was stored', 0, 'new', 1],
  ['is sent again if it wasn’t stored', 0, 'old', 2],
  ['is sent again if it was refused', 409, 'new', 2],
])('a change whose first attempt failed %s', async (_what, status, stored, sent) => {
  setApi({ getSshKey: async () => ({ ssh_key: keyOf(stored), providers: {} }) } as never);
  const { result } = renderHook(() => useKeyChange('nora'));
  const send = vi.fn(async () => keyOf('new')).mockRejectedValueOnce(new ApiError(status, ''));
  await expect(result.current(isNew, send)).rejects.toThrow();
  expect(await result.current(isNew, send)).toEqual(keyOf('new'));
  expect(send).toHaveBeenCalledTimes(sent);
});
