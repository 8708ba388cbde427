// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type ConnState, connectLive } from '@/lib/api/live-socket';
import { setLanguage } from '@/lib/texts/translate';
import { endRefusedSession, holdSession } from '@/store/session/session-end';
import { setBridge, setState } from '@/store/state';
import { openWorkspace } from '@/store/testing/workspace';
import { NoticeBar } from './notice-bar';
import '@/ui/texts';
import './event-texts';

beforeEach(() => {
  setLanguage('en');
  openWorkspace({}, { conn: 'live' });
  setBridge(undefined);
});
afterEach(cleanup);

test('screen readers read about a lost connection once, and again after the person retries', () => {
  vi.useFakeTimers();
  const heard: string[] = [];
  // Nine characters tell the notices apart and leave out the countdown, whose number changes.
  document.ariaNotify = (text) => void heard.push(text.slice(0, 9));
  // Empties the list, so each expectation covers only what was announced since the previous one.
  const news = () => heard.splice(0);
  const createSocket = () => {
    const socket = { close() {} } as WebSocket;
    // Each attempt ends after 600 ms without having opened. `onclose` is looked up when the timer
    // fires, after the client has had time to set it.
    setTimeout(() => socket.onclose?.({ code: 1006, reason: '' } as CloseEvent), 600);
    return socket;
  };
  const client = {
    wsBase: '',
    token: '',
    network: { createSocket },
    live: null,
    reconnected: { notify() {} },
    contextHeaderValue: () => undefined,
  };
  const tryForAMinute = () => {
    // 120 steps of 500 ms make 60 seconds. Each has its own `act`, so that React can render the
    // short states between two attempts.
    for (let i = 0; i < 120; i++) act(() => vi.advanceTimersByTime(500));
  };
  // Rendered while the store still says `live`, because a loss gets a notice only after the page
  // has been connected.
  const channel = render(<NoticeBar />);
  const onState = (conn: ConnState) => setState({ conn });
  const disconnect = connectLive(
    client,
    () => {},
    onState,
    () => [],
  );
  tryForAMinute();
  expect(news()).toEqual(['Offline. ', 'Reconnect']);
  channel.unmount();
  render(<NoticeBar />);
  tryForAMinute();
  expect(news()).toEqual([]);
  // The click forgets what was announced but the offline notice is still mounted, so the next
  // attempt is heard first.
  fireEvent.click(screen.getByRole('button', { name: 'Try now' }));
  tryForAMinute();
  expect(news()).toEqual(['Reconnect', 'Offline. ']);
  act(() => {
    disconnect();
    setState({ conn: 'live' });
  });
  expect(news()).toEqual(['Connected']);
  act(() => setState({ conn: 'offline' }));
  expect(news()).toEqual(['Offline. ']);
  delete document.ariaNotify;
  vi.useRealTimers();
});

test('the notice tells a lost connection from a session that has ended', async () => {
  holdSession('edits');
  const { container } = render(<NoticeBar />);
  await act(async () => setState({ conn: 'offline' }));
  expect(container.textContent).toContain('Offline.');
  // The connection is still offline here: the ended session must win over it.
  await act(async () => endRefusedSession());
  expect(container.textContent).toContain('Your session has expired.');
});
