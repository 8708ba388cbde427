import type { SendTo, SendToWindow } from '@shared/ipc/send-to';
import type { WindowKind } from '@shared/ipc/window-kinds';
import type { BrowserWindow, IpcMainEvent, IpcMainInvokeEvent, WebContents } from 'electron';
import { isPageOf } from './page-address';

/** All windows with a bridge, oldest first. Messages are exchanged only with these. */
const open = new Map<BrowserWindow, WindowKind>();

export function adoptWindow(kind: WindowKind, window: BrowserWindow): void {
  open.set(window, kind);
  window.once('closed', () => open.delete(window));
}

const windowsOf = (kind: WindowKind): BrowserWindow[] =>
  [...open.keys()].filter((window) => open.get(window) === kind && !window.isDestroyed());

/** Returns the newest window of that kind, or null. */
export const windowOf = (kind: WindowKind): BrowserWindow | null => windowsOf(kind).at(-1) ?? null;

export const sendTo: SendTo = (kind, channel, ...args) => {
  for (const window of windowsOf(kind)) window.webContents.send(channel, ...args);
};

/** Sends to one window of a kind that can have several, such as one per display. */
export const sendToWindow: SendToWindow = (kind, window, channel, ...args) => {
  if (open.get(window) === kind && !window.isDestroyed()) window.webContents.send(channel, ...args);
};

/** Returns the kind of window that a page belongs to; null for embedded views and other pages without a bridge. */
export function kindOf(page: WebContents): WindowKind | null {
  for (const [window, kind] of open) if (!window.isDestroyed() && window.webContents === page) return kind;
  return null;
}

/** Returns the kind of window whose own page sent this; null for frames within that page and for all other pages. */
export function senderOf(event: IpcMainEvent | IpcMainInvokeEvent): WindowKind | null {
  const frame = event.senderFrame;
  if (!frame || frame.parent) return null;
  const kind = kindOf(event.sender);
  return kind && isPageOf(kind, frame.url) ? kind : null;
}
