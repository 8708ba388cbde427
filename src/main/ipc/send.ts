import type { EventChannel, Events } from '@shared/ipc/events';
import { BrowserWindow } from 'electron';
import { getBolmWindow } from '../window/current';

/** Now or never: for states that the page reads itself when it starts. */
export function sendToMain<C extends EventChannel>(channel: C, ...args: Events[C]): void {
  getBolmWindow()?.webContents.send(channel, ...args);
}

export function sendToAll<C extends EventChannel>(channel: C, ...args: Events[C]): void {
  for (const window of BrowserWindow.getAllWindows()) {
    if (!window.isDestroyed()) window.webContents.send(channel, ...args);
  }
}
