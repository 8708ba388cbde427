import type { Events } from '@shared/ipc/events';
import { firstPageLoad } from './current';
import { revealBolmWindow } from './main-window';

/**
 * Brings the main window to the front, or opens it, and sends a message to its page. The message waits until the page
 * has loaded, so that it isn't lost.
 */
export async function openInMain<C extends keyof Events>(channel: C, ...args: Events[C]): Promise<void> {
  const window = revealBolmWindow();
  await firstPageLoad();
  if (!window.isDestroyed()) window.webContents.send(channel, ...args);
}
