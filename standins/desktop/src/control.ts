import { once } from 'node:events';
import { type BrowserWindow, openWindows, windowEvents } from './browser-window';
import { shareChromium } from './chromium';
import type { WebContents } from './web-contents';

/** A program that has just started opens its window in a moment. */
async function awaitWindow(id?: number): Promise<BrowserWindow> {
  const signal = AbortSignal.timeout(20_000);
  while (openWindows().length === 0) await once(windowEvents, 'created', { signal });
  const window = findWindow(id);
  if (window.webContents.getURL() === '') await once(window.webContents, 'did-navigate', { signal });
  return window;
}

function findWindow(id?: number): BrowserWindow {
  const windows = openWindows();
  const found =
    id === undefined
      ? (windows.find((window) => window.isVisible()) ?? windows[0])
      : windows.find((window) => window.id === id);
  if (!found) throw new Error(id === undefined ? 'No window is open' : `No window has the id ${id}`);
  return found;
}

/** Reaches the driver's page of a window; only in the application's own process. */
export const pageOf = async (id?: number) =>
  ((await awaitWindow(id)).webContents as unknown as WebContents).page;

/** The hands and eyes of a test, or of a person who tries things out. */
export const control = {
  windows: () =>
    openWindows().map((window) => ({
      id: window.id,
      title: window.getTitle(),
      url: window.webContents.getURL(),
      bounds: window.getBounds(),
      visible: window.isVisible(),
      focused: window.isFocused(),
      // Icons and menus stay behind: only plain facts travel.
      asked: JSON.parse(JSON.stringify(window.asked)) as Record<string, unknown>,
    })),
  /** Where another process reaches the pages, and which page belongs to the window. */
  async reach(id?: number) {
    const page = await pageOf(id);
    const session = await page.context().newCDPSession(page);
    const { targetInfo } = await session.send('Target.getTargetInfo');
    await session.detach();
    return { endpoint: await shareChromium(), target: targetInfo.targetId };
  },
};
