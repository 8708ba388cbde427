import { EventEmitter } from 'node:events';
import { type BrowserWindow, ipcMain } from 'electron';
import { afterEach, expect, test, vi } from 'vitest';
import { listen } from './door';
import { pageUrl } from './page-address';
import { adoptWindow, sendTo } from './windows';

const opened: EventEmitter[] = [];
afterEach(() => {
  for (const window of opened.splice(0)) window.emit('closed');
});

function open(kind: 'main' | 'call') {
  const webContents = { send: vi.fn() };
  const window = Object.assign(new EventEmitter(), { webContents, isDestroyed: () => false });
  adoptWindow(kind, window as unknown as BrowserWindow);
  opened.push(window);
  return { sender: webContents, senderFrame: { url: pageUrl(kind), parent: null as unknown } };
}

const heard = vi.fn();
listen('bolm:zoom', heard);
listen('bolm:auth-window', heard);
const hears = (event: ReturnType<typeof open>, channel: string, sent: unknown) => {
  heard.mockClear();
  ipcMain.emit(channel, event, sent);
  return heard.mock.calls.map(([argument]) => argument);
};

test('accepts messages only on the channels of the sender’s kind of window, and corrects invalid arguments', () => {
  const [main, call] = [open('main'), open('call')];
  expect(hears(main, 'bolm:zoom', 'much')).toEqual([1]);
  expect(hears(main, 'bolm:auth-window', true)).toEqual([true]);
  expect(hears(call, 'bolm:zoom', 1.2)).toEqual([1.2]);
  expect(hears(call, 'bolm:auth-window', true)).toEqual([]);
});

test('ignores messages from frames, other pages and closed windows', () => {
  const main = open('main');
  const { url } = main.senderFrame;
  expect(hears({ ...main, senderFrame: { url, parent: {} } }, 'bolm:zoom', 1)).toEqual([]);
  expect(hears({ ...main, senderFrame: { url: pageUrl('call'), parent: null } }, 'bolm:zoom', 1)).toEqual([]);
  expect(hears({ ...main, sender: { send: vi.fn() } }, 'bolm:zoom', 1)).toEqual([]);
  expect(hears(main, 'bolm:zoom', 1)).toEqual([1]);
  opened[0]?.emit('closed');
  expect(hears(main, 'bolm:zoom', 1)).toEqual([]);
});

test('sends a message only to windows of the given kind', () => {
  const [main, call] = [open('main'), open('call')];
  sendTo('main', 'bolm:navigate', 1, 'menu');
  expect(main.sender.send.mock.calls).toEqual([['bolm:navigate', 1, 'menu']]);
  expect(call.sender.send).not.toHaveBeenCalled();
});
