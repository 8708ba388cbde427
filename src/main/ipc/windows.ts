import type { SendTo, SendToWindow } from '@shared/ipc/send-to';
import type { WindowKind } from '@shared/ipc/window-kinds';
import type { BrowserWindow, IpcMainEvent, IpcMainInvokeEvent, WebContents } from 'electron';
import { isPageOf } from './page-address';

/** The windows that carry a bridge, oldest first. Whatever is not in here is not talked with. */
const open = new Map<BrowserWindow, WindowKind>();

export function adoptWindow(kind: WindowKind, window: BrowserWindow): void {
  open.set(window, kind);
  window.once('closed', () => open.delete(window));
}

const windowsOf = (kind: WindowKind): BrowserWindow[] =>
  [...open.keys()].filter((window) => open.get(window) === kind && !window.isDestroyed());

/** The latest window of that kind; null when there is none or it has been destroyed. */
export const windowOf = (kind: WindowKind): BrowserWindow | null => windowsOf(kind).at(-1) ?? null;

export const sendTo: SendTo = (kind, channel, ...args) => {
  for (const window of windowsOf(kind)) window.webContents.send(channel, ...args);
};

/** Only one of several windows of a kind, as one per display. */
export const sendToWindow: SendToWindow = (kind, window, channel, ...args) => {
  if (open.get(window) === kind && !window.isDestroyed()) window.webContents.send(channel, ...args);
};

/** The kind of window that a page belongs to; null for embedded views and whatever else carries no bridge. */
export function kindOf(page: WebContents): WindowKind | null {
  for (const [window, kind] of open) if (!window.isDestroyed() && window.webContents === page) return kind;
  return null;
}

/** Which kind of window's own page sent this; null for frames within it and for every other page. */
export function senderOf(event: IpcMainEvent | IpcMainInvokeEvent): WindowKind | null {
  const frame = event.senderFrame;
  if (!frame || frame.parent) return null;
  const kind = kindOf(event.sender);
  return kind && isPageOf(kind, frame.url) ? kind : null;
}
