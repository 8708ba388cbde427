/*
 * Drives a ComposerPreview with fake timers and a mocked API that has just two calls. The tests
 * report texts through typed, let the clock run, then count requests or compare the start offsets
 * of the marks. Cached settings live in a module and outlast a test, so the flags are cleared
 * before each one.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { ApiClient } from '@/lib/api/api-client';
import { normalizePrivacySettings } from '@/lib/api/privacy-settings';
import { setApi } from '@/store/state';
import { ComposerPreview, PREVIEW_DEBOUNCE_MS, PREVIEW_PAUSE_MS } from './composer-preview';
import { applySavedPrivacy, forgetOrgFlags } from './org-flags';
import { forgetPseudoTerms } from './term-lists';

/** Returns a text as in the service's response, with every "Anna" replaced. */
const parts = (text: string) =>
  text
    .split(/(Anna)/)
    .filter(Boolean)
    .map((piece) =>
      piece === 'Anna' ? { text: 'PER_a1b2', original: 'Anna', type: 'PER' } : { text: piece },
    );

const previewPrivacy = vi.fn();
const getPrivacySettings = vi.fn();
let preview: ComposerPreview;
let end: () => void;

beforeEach(() => {
  vi.useFakeTimers();
  forgetOrgFlags();
  previewPrivacy
    .mockReset()
    .mockImplementation(async (_org, text) => ({ enabled: true, parts: parts(text) }));
  getPrivacySettings.mockReset().mockResolvedValue({ enabled: true });
  setApi({ previewPrivacy, getPrivacySettings } as unknown as ApiClient);
  preview = new ComposerPreview('org');
  end = preview.start();
});
afterEach(() => {
  // Ends the subscription, so that this preview doesn't react to changes made in later tests. Its
  // timer is a fake one, so it is cleared before the real timers return.
  end();
  vi.useRealTimers();
});

const marks = () => preview.snapshot().spans.map(({ start }) => start);
/**
 * The async variant also lets promises settle, which ask needs to get past its two awaits.
 */
const pause = () => vi.advanceTimersByTimeAsync(PREVIEW_DEBOUNCE_MS);

test('requests the marks once per pause in typing, and moves them with the text', async () => {
  for (const text of ['A', 'An', 'Ann', 'Anna', 'Anna ruft Anna']) preview.typed(text);
  await pause();
  expect(previewPrivacy.mock.calls).toEqual([['org', 'Anna ruft Anna']]);
  expect(marks()).toEqual([0, 10]);
  // Seven characters are put in front, so 0 and 10 become 7 and 17 at once, without another
  // response.
  preview.typed('Heute: Anna ruft Anna');
  expect(marks()).toEqual([7, 17]);
});

test('ignores a late response for an older text', async () => {
  const answers: ((answer: unknown) => void)[] = [];
  previewPrivacy.mockImplementation(() => new Promise((resolve) => answers.push(resolve)));
  preview.typed('Anna');
  await pause();
  preview.typed('Hallo Bert');
  await pause();
  answers[1]!({ enabled: true, parts: [{ text: 'Hallo Bert' }] });
  // This response has a mark at 0 but belongs to an older run, so ask drops it.
  answers[0]!({ enabled: true, parts: parts('Anna') });
  await vi.runAllTimersAsync();
  expect(marks()).toEqual([]);
});

test('stops checking texts after three failures, until some time has passed or a term has changed', async () => {
  const type = async (text: string) => {
    preview.typed(text);
    await pause();
    return previewPrivacy.mock.calls.length;
  };
  previewPrivacy.mockRejectedValue(new Error('offline'));
  for (const text of ['Anna 1', 'Anna 2', 'Anna 3']) await type(text);
  expect(await type('Anna 4')).toBe(3);
  // The new version resets the failures to 0 and starts the timer with 0 ms, so advancing by
  // nothing is enough for request 4.
  forgetPseudoTerms('org');
  await vi.advanceTimersByTimeAsync(0);
  expect(previewPrivacy).toHaveBeenCalledTimes(4);
  // Request 4 has failed too and counts as the first of a new series, so requests 5 and 6 reach
  // the limit again.
  for (const text of ['Anna 5', 'Anna 6']) await type(text);
  expect(await type('Anna 7')).toBe(6);
  await vi.advanceTimersByTimeAsync(PREVIEW_PAUSE_MS);
  expect(await type('Anna 8')).toBe(7);
});

test('sends no text while pseudonymisation is off, and checks that setting only once a minute', async () => {
  getPrivacySettings.mockResolvedValue({ enabled: false });
  for (const text of ['Anna', 'Anna ruft', 'Anna ruft an']) {
    preview.typed(text);
    await pause();
  }
  expect([getPrivacySettings.mock.calls.length, previewPrivacy.mock.calls.length]).toEqual([1, 0]);
});

test('removes the marks as soon as pseudonymisation is switched off', async () => {
  preview.typed('Anna');
  await pause();
  expect(marks()).toEqual([0]);
  // The pause above has cached enabled settings. Without that entry there would be nothing to
  // compare, and no new check.
  await applySavedPrivacy('org', normalizePrivacySettings({ enabled: false }));
  await vi.advanceTimersByTimeAsync(0);
  expect(marks()).toEqual([]);
});

test('requests the marks again when the detection settings change, and removes them if that fails', async () => {
  preview.typed('Anna');
  await pause();
  previewPrivacy.mockRejectedValue(new Error('offline'));
  // The cached settings have no auto_detect, so this counts as a change. Only after a change does
  // a failed check clear the marks; after mere typing they would stay.
  await applySavedPrivacy('org', normalizePrivacySettings({ enabled: true, auto_detect: false }));
  await vi.advanceTimersByTimeAsync(0);
  expect([previewPrivacy.mock.calls.length, marks()]).toEqual([2, []]);
});
