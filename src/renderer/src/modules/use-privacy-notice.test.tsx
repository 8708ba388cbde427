// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ApiError } from '@/lib/api/api-error';
import { setLanguage } from '@/lib/texts/translate';
import { openWorkspace } from '@/store/testing/workspace';
import { module } from './testing';
import { type GuardedAction, type GuardOptions, usePrivacyNoticeGuard } from './use-privacy-notice';

/**
 * The text contains the hash, so a test can tell from the screen which version the dialog shows:
 * `notice('v2')` reads "Text v2".
 */
const notice = (hash: string) => ({ module: 'shop', hash, text: `Text ${hash}` });
/**
 * Builds the 428 answer with which the service refuses an action. The code and any further data,
 * such as a newer notice, sit together under `detail`.
 */
const refusal = (code: string, data: object = {}) =>
  new ApiError(428, 'privacy', '/', { code }, { detail: { code, ...data } });

const needing = module('shop', { privacy_notice: { available: true, hash: 'v1', accepted: {} } });
const connect: GuardOptions = { ctx: 'user', mode: 'connect' };

/**
 * The hook's latest return value. `View` sets it on each render, so the tests can call the hook's
 * functions from outside the component.
 */
let consent: ReturnType<typeof usePrivacyNoticeGuard>;
function View() {
  consent = usePrivacyNoticeGuard();
  return consent.dialog;
}

const acceptModulePrivacy = vi.fn();
/**
 * Bound before the spy is installed. If the mock called `performance.now()` itself, it would end
 * up in the mock again and never return.
 */
const now = performance.now.bind(performance);
/**
 * Milliseconds added to the real clock. It is never reset, so the mocked time doesn't jump back
 * between tests.
 */
let read = 0;
beforeEach(() => {
  setLanguage('en');
  acceptModulePrivacy.mockReset();
  vi.spyOn(performance, 'now').mockImplementation(() => now() + read);
  openWorkspace({ getModulePrivacy: async () => notice('v1'), acceptModulePrivacy });
  render(<View />);
});
afterEach(cleanup);

/**
 * Returns the promise inside an object on purpose. An async function that returned it directly
 * would make `await guard(...)` wait for the person's answer, which a test can give only
 * afterwards. Rejections become their error code, so tests can compare them like any other result.
 */
const guard = async (subject: typeof needing, options: GuardOptions, action: GuardedAction) => {
  const result = consent.guard(subject, options, action).catch((failure: ApiError) => failure.code);
  // Lets the notice load and the dialog render before the test goes on.
  await act(async () => {});
  return { result };
};
/**
 * Clicks without moving the clock, like a person who can't have read the text yet.
 */
const pressAtOnce = (name: string) =>
  act(async () => void fireEvent.click(screen.getByRole('button', { name })));
/**
 * Moves the clock one second ahead before the click, which the dialog accepts as enough time to
 * read.
 */
const press = (name: string) => {
  read += 1000;
  return pressAtOnce(name);
};

it('accepts the version that the person has read, and asks again for a newer one', async () => {
  const action = vi
    .fn<GuardedAction>()
    .mockRejectedValueOnce(refusal('module_privacy_required', { notice: notice('v2') }))
    .mockResolvedValue(undefined);
  const { result } = await guard(needing, connect, action);
  expect(screen.getByText('Text v1')).toBeTruthy();
  expect(action).not.toHaveBeenCalled();
  await press('Accept and connect');
  expect(screen.getByText('Text v2')).toBeTruthy();
  // Version 2 has just replaced version 1 under the same button, so this click must not count as
  // consent to it. The action still has its single call with `v1`.
  await pressAtOnce('Accept and connect');
  expect(action).toHaveBeenCalledOnce();
  await press('Accept and connect');
  expect(action.mock.calls).toEqual([['v1'], ['v2']]);
  expect(await result).toBe(true);
  expect(screen.queryByRole('dialog')).toBeNull();
});

it('asks only after the service refuses the action if no consent seemed to be missing', async () => {
  const action = vi
    .fn<GuardedAction>()
    .mockRejectedValueOnce(refusal('module_privacy_required', { notice: notice('v2') }));
  const { result } = await guard(module('shop'), connect, action);
  await press('Cancel');
  expect(await result).toBe(false);
  // One call without any argument: the action was tried without a hash, and cancelling didn't run
  // it again.
  expect(action.mock.calls).toEqual([[]]);
});

it('passes on an error that consent can’t resolve', async () => {
  // This code comes without a notice to accept, so the guard rethrows the error instead of opening
  // the dialog.
  const { result } = await guard(module('shop'), connect, async () => {
    throw refusal('module_privacy_unavailable');
  });
  expect(await result).toBe('module_privacy_unavailable');
});

it('refuses a new connection if its required notice is missing, but renews an existing one', async () => {
  const missing = module('shop', { privacy_notice: { available: false, required: true } });
  const action = vi.fn(async () => {});
  expect(await (await guard(missing, connect, action)).result).toBe(false);
  expect(action).not.toHaveBeenCalled();
  // With `existing` set, the same module gets past the missing notice and the action runs without
  // a question.
  expect(await (await guard(missing, { ...connect, existing: true }, action)).result).toBe(true);
});

it('resolves to false when another request replaces the question, or its view closes', async () => {
  // Neither question is answered here. Opening the second ends the first, and unmounting the view
  // ends the second, so no caller is left waiting.
  const first = await guard(needing, connect, async () => {});
  const second = await guard(needing, connect, async () => {});
  expect(await first.result).toBe(false);
  cleanup();
  expect(await second.result).toBe(false);
});

it('keeps the notice open until the service has stored the consent', async () => {
  // The first attempt to store the consent fails and the second succeeds without returning a
  // record, hence the `null` expected below.
  acceptModulePrivacy.mockRejectedValueOnce(new ApiError(500, 'Out of order')).mockResolvedValue(null);
  const onAccepted = vi.fn();
  await act(async () => consent.confirm(needing, 'user', onAccepted));
  await press('Accept');
  expect(screen.getByRole('alert')).toBeTruthy();
  expect(onAccepted).not.toHaveBeenCalled();
  await press('Accept');
  expect(onAccepted).toHaveBeenCalledWith(null);
  expect(acceptModulePrivacy).toHaveBeenLastCalledWith('shop', { hash: 'v1', context: 'user' });
});

it('takes the version from the module’s record if the notice doesn’t contain it', async () => {
  // Replaces the workspace from `beforeEach` with one whose notice has no hash. The `v1` that the
  // action gets can therefore only come from `needing`.
  openWorkspace({ getModulePrivacy: async () => ({ text: 'Text v1' }) });
  const action = vi.fn(async () => {});
  const { result } = await guard(needing, connect, action);
  await press('Accept and connect');
  expect(await result).toBe(true);
  expect(action).toHaveBeenCalledWith('v1');
});
