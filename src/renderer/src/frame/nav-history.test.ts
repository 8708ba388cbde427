// @vitest-environment happy-dom
import { act, renderHook, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { watchWriting } from '@/lib/writing';
import { openChannel, removeChannels } from '@/store/channels';
import { closePanel, openMembersPanel } from '@/store/panels';
import { getState, setState } from '@/store/state';
import { channel, TestService } from '@/store/testing/service';
import { openThread } from '@/store/threads';
import { type NavEntry, pushNavEntry } from './nav-entries';
import { navigateHistory, useCanNavigate, useNavHistory } from './nav-history';

let users = 0;
let service: TestService;

beforeEach(() => {
  vi.useFakeTimers({ shouldAdvanceTime: true, advanceTimeDelta: 5 });
  service = new TestService();
  service.channels = ['a', 'b', 'c', 'd'].map((id) => channel(id));
  // Another person, an hour later: their history starts empty.
  vi.setSystemTime(Date.UTC(2026, 0, 1, users));
  setState({ channels: service.channels, profile: { user: { id: `u${++users}`, email: '' } } });
  renderHook(useNavHistory);
});
afterEach(() => vi.useRealTimers());

const press = () => window.dispatchEvent(new Event('pointerdown'));
const open = (id: string) =>
  act(() => {
    vi.advanceTimersByTime(10);
    press();
    openChannel(id);
  });
const go = async (direction: -1 | 1) => {
  vi.advanceTimersByTime(300);
  await act(() => navigateHistory(direction, 'key'));
  return getState().activeChannelId;
};

test('a place visited after going back ends the way forward', async () => {
  for (const id of ['a', 'b', 'c']) open(id);
  expect([await go(-1), await go(-1), await go(1)]).toEqual(['b', 'a', 'b']);
  open('d');
  expect([await go(1), await go(-1), await go(-1)]).toEqual(['d', 'b', 'a']);
});

test('what the program does by itself right after a step is part of that step', async () => {
  open('a');
  open('b');
  act(() => openChannel('c'));
  expect(await go(-1)).toBe('a');
  expect(await go(1)).toBe('c');
});

test('a side panel is a place; one whose channel has gone is passed over', async () => {
  open('a');
  open('b');
  act(() => {
    press();
    openMembersPanel('b');
  });
  open('c');
  await go(-1);
  expect(getState()).toMatchObject({ activeChannelId: 'b', membersChannelId: 'b' });
  open('d');
  act(() => removeChannels(['b']));
  expect(await go(-1)).toBe('a');
  const { result } = renderHook(() => useCanNavigate(-1));
  await waitFor(() => expect(result.current).toBe(false));
});

test('whoever writes while a thread is looked for stays, and isn’t led further back', async () => {
  const endWatch = watchWriting();
  const root = service.write({ channel_id: 'b' });
  open('a');
  open('b');
  for (const move of [() => void openThread(root), closePanel]) {
    act(() => {
      vi.advanceTimersByTime(10);
      press();
      move();
    });
  }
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

test('one press that arrives by two roads moves once', async () => {
  for (const id of ['a', 'b', 'c']) open(id);
  vi.advanceTimersByTime(300);
  await act(async () => {
    await navigateHistory(-1, 'mouse');
    await navigateHistory(-1, 'command');
  });
  expect(getState().activeChannelId).toBe('b');
});

test('the history keeps the latest hundred places', () => {
  const place = (id: string): NavEntry => ({
    ctx: 'personal',
    view: 'channel',
    channelId: id,
    panel: null,
    settings: null,
    back: [],
  });
  let history = { entries: [] as NavEntry[], index: -1 };
  for (let i = 0; i <= 100; i++) history = pushNavEntry(history, place(String(i)), false);
  expect([history.entries.length, history.entries[0]?.channelId, history.index]).toEqual([100, '1', 99]);
});
