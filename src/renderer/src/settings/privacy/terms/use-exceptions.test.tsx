// @vitest-environment happy-dom

import { act, renderHook, waitFor } from '@testing-library/react';
import { excludedTermSet } from 'bolm-ui/privacy/excluded-terms';
import { expect, test, vi } from 'vitest';
import type { ApiClient } from '@/lib/api/api-client';
import type { PseudoException } from '@/lib/records/pseudonyms';
import { setApi } from '@/store/state';
import { usePseudoExceptions } from './use-exceptions';

/**
 * KRANICH stands for an entry that the service already has, OTTER for the one that it stores
 * during a test.
 */
const KRANICH: PseudoException = { id: 'e1', term: 'Kranich', label: 'PER' };
const OTTER: PseudoException = { id: 'e2', term: 'Otter', label: null };

/**
 * Renders the hook for 'org' and waits until the stored entries have loaded, because changes don't
 * touch the list while it is unknown. `list` is a function, since `result.current` is replaced
 * when the hook renders again.
 */
async function shown(stored: PseudoException[]) {
  const api = {
    listPseudoExceptions: vi.fn(async () => stored),
    sendPseudoFeedback: vi.fn(),
    deletePseudoException: vi.fn(),
    listPseudoKeys: async () => [],
  };
  // Must come before rendering, because the hook asks `getApi()` for the list as soon as it loads.
  setApi(api as unknown as ApiClient);
  const { result } = renderHook(() => usePseudoExceptions('org'));
  await waitFor(() => expect(result.current.items).toEqual(stored));
  return { api, list: () => result.current };
}

test('undoes a failed change and nothing else', async () => {
  const { api, list } = await shown([KRANICH]);
  // The set lives outside the hook. `exclude` notes whether the term was in it before, and a
  // failure removes only what that call added.
  excludedTermSet.add('org', 'Kranich');
  api.sendPseudoFeedback.mockRejectedValue(new Error('offline'));
  // Differs from the stored term only in case and a space. The pending entry displaces entries for
  // the same term, so the failure must bring back KRANICH itself and not the spelling typed here.
  await act(() => list().exclude(' kranich', null));
  await act(() => list().exclude('Otter', null));
  expect(list().items).toEqual([KRANICH]);
  // Kranich was in the set before the failed call and stays. Otter was added by the failed call
  // and is taken out again.
  expect(['Kranich', 'Otter'].map((term) => excludedTermSet.has('org', term))).toEqual([true, false]);

  api.deletePseudoException.mockRejectedValue(new Error('offline'));
  // `include` removes the entry and the term at once, so both have to return after the failure.
  await act(() => list().include(KRANICH));
  expect([list().items, excludedTermSet.has('org', 'Kranich')]).toEqual([[KRANICH], true]);
});

test('ignores a list that was requested before a change', async () => {
  const { api, list } = await shown([KRANICH]);
  let answer: (items: PseudoException[]) => void = () => {};
  // Holds back the answer to the next list request, so that it can arrive after the second change.
  api.listPseudoExceptions.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
  // The first answer carries no stored entry, which leaves 'Reiher' pending. The second one
  // replaces the pending 'Otter' with OTTER.
  api.sendPseudoFeedback.mockResolvedValueOnce(undefined).mockResolvedValueOnce({ exception: OTTER });
  await act(() => list().exclude('Reiher', null));
  api.listPseudoExceptions.mockResolvedValue([OTTER, KRANICH]);
  await act(() => list().exclude('Otter', null));
  // The held answer lacks OTTER. Showing it now would make the new exclusion disappear from the
  // list.
  await act(async () => answer([KRANICH]));
  expect(list().items).toEqual([OTTER, KRANICH]);
});

test('a list that couldn’t be loaded stays unknown, even after an entry was added', async () => {
  const { api } = await shown([]);
  api.listPseudoExceptions.mockRejectedValue(new Error('offline'));
  // Another organisation gets its own hook, whose list starts as null. The list loaded by `shown`
  // doesn't carry over.
  const { result } = renderHook(() => usePseudoExceptions('other'));
  await waitFor(() => expect(result.current.error).toBeDefined());
  api.sendPseudoFeedback.mockResolvedValue({ exception: OTTER });
  await act(() => result.current.exclude('Otter', null));
  // Null means unknown. A list with only OTTER would look complete and hide the failed load.
  expect(result.current.items).toBeNull();
});

test('an excluded value is listed even if the response got lost', async () => {
  const { api, list } = await shown([]);
  api.sendPseudoFeedback.mockRejectedValue(new Error('offline'));
  api.listPseudoExceptions.mockResolvedValue([OTTER]);
  await act(() => list().exclude('Otter', null));
  // The failure removes the pending entry, so OTTER with its id 'e2' can only come from a later
  // list request. `exclude` doesn't wait for that request, hence `waitFor`.
  await waitFor(() => expect(list().items).toEqual([OTTER]));
});
