/*
 * Models storage partitions on top of Chromium contexts run through Playwright. One session object
 * exists for each partition name, and it holds the application's permission handlers, user agent
 * and download folder. Permission questions pass through the check handler and then the request
 * handler, while downloads are announced to listeners before they are saved. Cookies and cleanup
 * go to the browser context of the same partition.
 */
import { EventEmitter } from 'node:events';
import { rename } from 'node:fs/promises';
import { join } from 'node:path';
import type { Download } from 'playwright-core';
import { contextOf, isChromiumRunning } from './chromium';
import { type Electron, hostEvent } from './face';
import { paths } from './paths';

type RequestHandler = Parameters<Electron.Session['setPermissionRequestHandler']>[0];
type CheckHandler = Parameters<Electron.Session['setPermissionCheckHandler']>[0];

/** A storage partition with its permission handlers. */
export class StandInSession extends EventEmitter {
  readonly partition: string;
  #request: RequestHandler = null;
  #check: CheckHandler = null;
  #userAgent = '';
  #downloadFolder = '';

  constructor(partition: string) {
    super();
    this.partition = partition;
  }

  setPermissionRequestHandler(handler: RequestHandler): void {
    this.#request = handler;
  }
  setPermissionCheckHandler(handler: CheckHandler): void {
    this.#check = handler;
  }

  /** Asks the application's handlers for a permission. As in Electron, everything is allowed without a handler. */
  async ask(contents: Electron.WebContents, question: Record<string, unknown>): Promise<boolean> {
    const permission = question.permission as 'media';
    // The last two fields replace any values of the same name in the question's own details.
    const details = { ...(question.details as object), requestingUrl: contents.getURL(), isMainFrame: true };
    const origin = contents.mainFrame.origin;
    // The check handler answers at once and can only refuse here. If it agrees, the request
    // handler still decides.
    if (this.#check && !this.#check(contents, permission, origin, details as never)) return false;
    const handler = this.#request;
    if (!handler) return true;
    // Settles when the handler calls its callback, so the caller waits for as long as the handler
    // takes.
    return new Promise((answer) => handler(contents, permission, answer, details as never));
  }

  /**
   * Offers a download to the application, saves it and then reports the final state through the
   * item's `done` event.
   */
  async onDownload(download: Download, contents: Electron.WebContents): Promise<void> {
    let target = join(this.#downloadFolder || paths.get('downloads'), download.suggestedFilename());
    let state: 'progressing' | 'completed' | 'cancelled' | 'interrupted' = 'progressing';
    // The item's methods close over `target` and `state`, so the application's calls and the steps
    // below work on the same two variables.
    const item = Object.assign(new EventEmitter(), {
      getURL: () => download.url(),
      getFilename: () => download.suggestedFilename(),
      getSavePath: () => target,
      setSavePath: (path: string) => {
        target = path;
      },
      getState: () => state,
      getMimeType: () => '',
      // The state is set before the download is stopped, so that the `catch` below, reached when
      // saving fails, keeps `cancelled` instead of reporting `interrupted`.
      cancel: () => {
        state = 'cancelled';
        void download.cancel();
      },
    });
    const event = hostEvent({});
    // Listeners run synchronously. A path that they set with `setSavePath` is therefore in place
    // before the partial name is built from it.
    this.emit('will-download', event, item, contents);
    // A prevented download is cancelled without a `done` event.
    if (event.defaultPrevented) return download.cancel();
    try {
      // Like Chromium, uses another name until the file is complete.
      const partial = `${target}.crdownload`;
      await download.saveAs(partial);
      await rename(partial, target);
      state = 'completed';
    } catch {
      // Only a failure that the application didn't cause counts as an interruption.
      if (state === 'progressing') state = 'interrupted';
    }
    item.emit('done', hostEvent({}), state);
  }

  fetch = (input: string | Request, init?: RequestInit): Promise<Response> => fetch(input, init);

  /** Does nothing: Chromium soon saves page storage by itself, and closing the browser waits for that. */
  flushStorageData(): void {}

  /**
   * Clears the cache through the DevTools protocol, which needs a page to attach to. Without a
   * running browser or an open page, it returns without clearing anything.
   */
  async clearCache(): Promise<void> {
    if (!isChromiumRunning()) return;
    const context = await contextOf(this.partition);
    const page = context.pages()[0];
    if (!page) return;
    const session = await context.newCDPSession(page);
    await session.send('Network.clearBrowserCache');
    await session.detach();
  }
  async clearStorageData(_options?: Electron.ClearStorageDataOptions): Promise<void> {
    if (!isChromiumRunning()) return;
    const context = await contextOf(this.partition);
    await context.clearCookies();
    // Page storage can only be reached from inside a page, so this covers the origins of the open
    // pages. A page that can't run the script is skipped, and the others are still cleared.
    for (const page of context.pages()) {
      await page.evaluate('localStorage.clear(); sessionStorage.clear()').catch(() => {});
    }
  }
  async clearData(): Promise<void> {
    await Promise.all([this.clearCache(), this.clearStorageData()]);
  }
  async getCacheSize(): Promise<number> {
    return 0;
  }

  isPersistent = () => this.partition === '' || this.partition.startsWith('persist:');
  /**
   * Null tells the caller that the partition is kept in memory only.
   */
  getStoragePath = () => (this.isPersistent() ? paths.get('sessionData') : null);
  getUserAgent = () => this.#userAgent;
  setUserAgent = (userAgent: string) => {
    this.#userAgent = userAgent;
  };
  setDownloadPath = (path: string) => {
    this.#downloadFolder = path;
  };
  setSpellCheckerEnabled = () => {};
  setSpellCheckerLanguages = () => {};
  getSpellCheckerLanguages = () => [];
  addWordToSpellCheckerDictionary = () => true;
  async setProxy(): Promise<void> {}

  readonly cookies = {
    // Playwright filters by URL, and returns all cookies without one. The name is compared here
    // afterwards.
    get: async (filter: Electron.CookiesGetFilter) => {
      const cookies = await (await contextOf(this.partition)).cookies(filter.url);
      return cookies.filter((cookie) => !filter.name || cookie.name === filter.name);
    },
    set: async ({ name = '', value = '', url }: Electron.CookiesSetDetails) => {
      await (await contextOf(this.partition)).addCookies([{ name, value, url }]);
    },
    // Playwright selects cookies by domain, not by URL, so only the host name of the URL is used.
    remove: async (url: string, name: string) => {
      await (await contextOf(this.partition)).clearCookies({ name, domain: new URL(url).hostname });
    },
    flushStore: async () => {},
  };

  /** Accepts handlers but never calls them. */
  readonly webRequest = {
    onBeforeRequest: () => {},
    onBeforeSendHeaders: () => {},
    onHeadersReceived: () => {},
    onCompleted: () => {},
    onErrorOccurred: () => {},
  };
}

const sessions = new Map<string, StandInSession>();
/**
 * Returns the same object for the same name, so that handlers set through one reference also apply
 * to later lookups.
 */
export function sessionFor(partition: string): StandInSession {
  const found = sessions.get(partition) ?? new StandInSession(partition);
  sessions.set(partition, found);
  return found;
}

export const session = {
  get defaultSession() {
    return sessionFor('') as unknown as Electron.Session;
  },
  fromPartition: (partition: string) => sessionFor(partition) as unknown as Electron.Session,
};
