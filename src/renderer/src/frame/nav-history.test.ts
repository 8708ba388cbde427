// @vitest-environment happy-dom
import { act, renderHook, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { watchWriting } from '@/lib/writing';
import { openChannel, removeChannels } from '@/store/conversations/channels';
import { openThread } from '@/store/conversations/threads';
import { closePanel, openMembersPanel } from '@/store/panels';
import { getState, setState } from '@/store/state';
import { channel, TestService } from '@/store/testing/service';
import { type NavEntry, pushNavEntry } from './nav-entries';
import { navigateHistory, useCanNavigate, useNavHistory } from './nav-history';

/**
 * Makes each test's user id unique. The history lives in module variables that outlast a test, and
 * `recordNavigation` empties it only when the user id changes.
 */
let users = 0;
let service: TestService;

beforeEach(() => {
  // The fake clock also runs along with real time, so that `waitFor` can still poll, while tests
  // can jump ahead by hand.
  vi.useFakeTimers({ shouldAdvanceTime: true, advanceTimeDelta: 5 });
  service = new TestService();
  service.channels = ['a', 'b', 'c', 'd'].map((id) => channel(id));
  // Each test signs in another person an hour later, so that the history starts empty.
  vi.setSystemTime(Date.UTC(2026, 0, 1, users));
  setState({ channels: service.channels, profile: { user: { id: `u${++users}`, email: '' } } });
  renderHook(useNavHistory);
});
afterEach(() => vi.useRealTimers());

/**
 * Counts as input by the person. Without it, places opened within 1500 ms of each other would
 * merge into one entry.
 */
const press = () => window.dispatchEvent(new Event('pointerdown'));
const open = (id: string) =>
  act(() => {
    // The press must be later than the previous entry: with equal times, `inputAt <= newEntryAt`
    // holds and the new place would replace the last one.
    vi.advanceTimersByTime(10);
    press();
    openChannel(id);
  });
const go = async (direction: -1 | 1) => {
  vi.advanceTimersByTime(300);
  await act(() => navigateHistory(direction, 'key'));
  return getState().activeChannelId;
};

test('opening a place after going back removes the forward entries', async () => {
  for (const id of ['a', 'b', 'c']) open(id);
  expect([await go(-1), await go(-1), await go(1)]).toEqual(['b', 'a', 'b']);
  // The current entry is b at index 1, so [a, b, c] becomes [a, b, d]. The next forward move
  // therefore finds nothing and stays at d.
  open('d');
  expect([await go(1), await go(-1), await go(-1)]).toEqual(['d', 'b', 'a']);
});

test('a place that opens without input right after another one replaces it in the history', async () => {
  open('a');
  open('b');
  // There is no press here, so the last input is older than the entry for b. [a, b] becomes [a,
  // c], and going back skips b.
  act(() => openChannel('c'));
  expect(await go(-1)).toBe('a');
  expect(await go(1)).toBe('c');
});

test('a side panel has an entry of its own, which is skipped once its channel is deleted', async () => {
  open('a');
  open('b');
  act(() => {
    press();
    openMembersPanel('b');
  });
  open('c');
  await go(-1);
  expect(getState()).toMatchObject({ activeChannelId: 'b', membersChannelId: 'b' });
  // The history is now [a, b, b with members, d]. Deleting b makes the two middle entries
  // unreachable, so one step back goes from index 3 to index 0, and nothing is left before that.
  open('d');
  act(() => removeChannels(['b']));
  expect(await go(-1)).toBe('a');
  const { result } = renderHook(() => useCanNavigate(-1));
  await waitFor(() => expect(result.current).toBe(false));
});

test('going back to a thread stops if the person writes while it is being loaded', async () => {
  const endWatch = watchWriting();
  const root = service.write({ channel_id: 'b' });
  open('a');
  open('b');
  // Leaves the entries a, b, b with the thread, and b again, so that one step back leads to the
  // thread.
  for (const move of [() => void openThread(root), closePanel]) {
    act(() => {
      vi.advanceTimersByTime(10);
      press();
      move();
    });
  }
  // Without the loaded messages, going back has to request them again. The held request keeps the
  // move waiting until the input event has been sent.
  act(() => setState({ lists: {}, threads: {} }));
  const held = service.hold('listMessages');
  const going = go(-1);
  const answer = await held;
  document.body.dispatchEvent(new InputEvent('input', { bubbles: true }));
  answer.answer();
  expect(await going).toBe('b');
  expect(getState().openThreadId).toBeNull();
  endWatch();
});

test('a click that is reported by two sources goes back by only one place', async () => {
  for (const id of ['a', 'b', 'c']) open(id);
  vi.advanceTimersByTime(300);
  // Both calls come within 250 ms, with the same direction but different sources, so the second is
  // dropped. If it counted, the active channel would be a.
  await act(async () => {
    await navigateHistory(-1, 'mouse');
    await navigateHistory(-1, 'command');
  });
  expect(getState().activeChannelId).toBe('b');
});

test('the history keeps the last hundred places', () => {
  const place = (id: string): NavEntry => ({
    ctx: 'personal',
    view: 'channel',
    channelId: id,
    panel: null,
    settings: null,
    back: [],
  });
  let history = { entries: [] as NavEntry[], index: -1 };
  // Adds 101 places, "0" to "100". Only the last 100 are kept, so the first is "1" and the current
  // index is 99.
  for (let i = 0; i <= 100; i++) history = pushNavEntry(history, place(String(i)), false);
  expect([history.entries.length, history.entries[0]?.channelId, history.index]).toEqual([100, '1', 99]);
});
