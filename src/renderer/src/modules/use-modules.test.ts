// @vitest-environment happy-dom

import { act, cleanup, renderHook } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import type { ModuleCheck, ModuleRecord } from '@/lib/records/modules';
import { setState } from '@/store/state';
import { openWorkspace } from '@/store/testing/workspace';
import { module } from './testing';
import { useBolmModules } from './use-modules';

// Unmounting removes the hook's window listeners, so that a hook from one test cannot react to
// events in the next.
afterEach(cleanup);

/**
 * The only connected module in the list, and it has no check result yet, so it is the one that
 * gets tested.
 */
const mail = module('mail', { status: 'connected', connected: true });

async function open(testModule: () => Promise<ModuleCheck>) {
  const listBolmModules = vi.fn(async (): Promise<ModuleRecord[]> => [mail, module('shop')]);
  const tests = vi.fn(testModule);
  openWorkspace({ listBolmModules, testModule: tests }, { contextOrgId: 'a' });
  const { result } = renderHook(useBolmModules);
  // Lets the first list arrive, which starts the automatic test.
  await act(async () => {});
  return { listBolmModules, tests, list: result };
}

it('tests each connection automatically once per context', async () => {
  const { list, tests } = await open(async () => ({ ok: false, checked_at: '' }));
  expect(tests.mock.calls).toEqual([['mail', { cached: true }]]);
  expect(list.current.data?.[0]?.status).toBe('error');
  // Focus reloads the list, but `mail` is already noted as tested in this context.
  await act(async () => void window.dispatchEvent(new Event('focus')));
  expect(tests).toHaveBeenCalledTimes(1);
  // A new context starts with an empty set of tested modules, hence the second call.
  await act(async () => setState({ contextOrgId: null }));
  expect(tests).toHaveBeenCalledTimes(2);
});

it('ignores late responses that belong to the previous context', async () => {
  let answer = (_check: ModuleCheck) => {};
  const { list, listBolmModules } = await open(
    () =>
      new Promise((resolve) => {
        answer = resolve;
      }),
  );
  // The next context starts its own test of `mail`, which overwrites `answer`.
  const early = answer;
  let late = (_modules: ModuleRecord[]) => {};
  // Holds back only the reload's response. The request after the switch gets the usual list.
  listBolmModules.mockReturnValueOnce(
    new Promise((resolve) => {
      late = resolve;
    }),
  );
  await act(async () => list.current.reload());
  await act(async () => setState({ contextOrgId: 'b' }));
  await act(async () => {
    late([module('stranger')]);
    early({ ok: false, checked_at: '' });
  });
  // Neither `stranger` nor the failed check may show up.
  expect(list.current.data?.map(({ module_name, status }) => [module_name, status])).toEqual([
    ['mail', 'connected'],
    ['shop', 'not_connected'],
  ]);
});

it('ignores the failed test of a connection that has been replaced in the meantime', async () => {
  let answer = (_check: ModuleCheck) => {};
  const { list } = await open(
    () =>
      new Promise((resolve) => {
        answer = resolve;
      }),
  );
  expect([...list.current.checking]).toEqual(['mail']);
  // Replacing the record also takes `mail` out of `checking`, which is how the late result is
  // recognised as outdated.
  await act(async () => list.current.replace({ ...mail, updated_at: 'now' }));
  await act(async () => answer({ ok: false, checked_at: '' }));
  expect(list.current.data?.[0]?.status).toBe('connected');
  expect(list.current.checking.size).toBe(0);
});
