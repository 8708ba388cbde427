import type { Events } from '@shared/ipc/events';
import { firstPageLoad } from './current';
import { revealBolmWindow } from './main-window';

/**
 * Brings the main window to the front, creating it when needed, and tells its page. A click must not be lost
 * because the page is still loading, so the message waits for the first finished load.
 */
export async function openInMain<C extends keyof Events>(channel: C, ...args: Events[C]): Promise<void> {
  const window = revealBolmWindow();
  await firstPageLoad();
  if (!window.isDestroyed()) window.webContents.send(channel, ...args);
}
