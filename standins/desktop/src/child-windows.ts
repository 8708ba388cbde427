/*
 * Decides whether a page may open a window, and later creates the window for the page that
 * appears. `allows` asks the handler and queues the resulting options, and `welcome` takes the
 * oldest entry from that queue. They are matched by order alone, so pages have to arrive in the
 * order in which they were allowed.
 */
import type { Page } from 'playwright-core';
import type { Electron } from './face';

type Options = Electron.BrowserWindowConstructorOptions;
/** Creates the window for a page that `window.open` has opened. */
export type Adopt = (page: Page, options: Options) => Electron.BrowserWindow;

interface Expected {
  details: Electron.HandlerDetails;
  options: Options;
}

/** Handles `window.open`: if the application allows it, the new page gets its own window. */
export class ChildWindows {
  handler: ((details: Electron.HandlerDetails) => Electron.WindowOpenHandlerResponse) | undefined;
  #expected: Expected[] = [];
  #adopt: Adopt | undefined;

  constructor(adopt: Adopt | undefined) {
    this.#adopt = adopt;
  }

  allows(
    asked: Pick<Electron.HandlerDetails, 'url' | 'frameName' | 'features'>,
    from: string,
    inherited: Electron.WebPreferences,
  ): boolean {
    const details: Electron.HandlerDetails = {
      ...asked,
      disposition: asked.features ? 'new-window' : 'foreground-tab',
      referrer: { url: from, policy: 'strict-origin-when-cross-origin' },
    };
    const response = this.handler ? this.handler(details) : { action: 'allow' as const };
    if (response.action !== 'allow') return false;
    // Turns 'width=400, height=300' into 'width=400&height=300', which `URLSearchParams` can
    // split.
    const wanted = new URLSearchParams(asked.features.replaceAll(/\s*,\s*/g, '&'));
    const size = Object.fromEntries(
      ['width', 'height'].flatMap((name) => {
        const value = Number.parseInt(wanted.get(name) ?? '', 10);
        // A missing or unreadable number is NaN and fails this comparison, so it is left out like
        // 0.
        return value > 0 ? [[name, value]] : [];
      }),
    );
    const overrides = response.overrideBrowserWindowOptions ?? {};
    const webPreferences = { ...inherited, ...overrides.webPreferences };
    // The application's options override the size that the page asked for. Web preferences are
    // merged key by key over the inherited ones.
    this.#expected.push({ details, options: { ...size, ...overrides, webPreferences } });
    return true;
  }

  async welcome(
    page: Page,
    announce: (window: Electron.BrowserWindow, details: object) => void,
  ): Promise<void> {
    const child = this.#expected.shift();
    if (!child || !this.#adopt) return page.close().catch(() => {});
    const window = this.#adopt(page, child.options);
    announce(window, { ...child.details, options: child.options });
    // A failed load leaves the window open.
    if (child.details.url !== 'about:blank') await window.loadURL(child.details.url).catch(() => {});
  }
}
