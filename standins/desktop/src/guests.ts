/*
 * Creates, drives and ends the pages embedded in an owner page. An attach request first lets the
 * application adjust or refuse the guest, and then registers it under its id. Later requests find
 * the guest by that id, and actions return a fresh description of its page. Guests end on request
 * or together with their owner.
 */
import type { EventEmitter } from 'node:events';
import type { Page } from 'playwright-core';
import { type Electron, hostEvent } from './face';

export interface GuestRequest {
  kind: 'webview-act' | 'webview-run' | 'webview-capture' | 'webview-gone';
  id: number;
  action?: 'load' | 'reload' | 'back' | 'forward' | 'click';
  url?: string;
  x?: number;
  y?: number;
  code?: string;
  size?: { width: number; height: number };
}

interface Guest extends EventEmitter {
  id: number;
  page: Promise<Page>;
  loadURL: (url: string) => Promise<void>;
  executeJavaScript: (code: string) => Promise<unknown>;
  setPageSize: (size: { width: number; height: number }) => void;
  capturePage: () => Promise<Electron.NativeImage>;
  closePage: (ask: boolean) => Promise<unknown>;
  markDestroyed: () => void;
}

/** Manages the pages that a page embeds as `<webview>`. */
export class Guests {
  #guests = new Map<number, Guest>();

  constructor(
    private readonly owner: EventEmitter,
    private readonly create: (preferences: Electron.WebPreferences) => Guest,
  ) {
    owner.once('destroyed', () => {
      for (const id of this.#guests.keys()) this.#end(id);
    });
  }

  attach(params: Record<string, string>) {
    const preferences: Electron.WebPreferences = {};
    const event = hostEvent({});
    // Listeners run synchronously, so their changes to the preferences and a call of
    // preventDefault have taken effect when emit returns.
    this.owner.emit('will-attach-webview', event, preferences, params);
    if (event.defaultPrevented) return undefined;
    // A partition set by the application takes precedence over the element's own.
    const partition = preferences.partition ?? params.partition ?? '';
    const guest = this.create({ ...preferences, partition });
    this.#guests.set(guest.id, guest);
    this.owner.emit('did-attach-webview', hostEvent({}), guest);
    return { id: guest.id, params };
  }

  async answer(request: GuestRequest): Promise<unknown> {
    const guest = this.#guests.get(request.id);
    // A request can arrive after its guest has ended, and is then answered with undefined.
    if (!guest) return undefined;
    if (request.kind === 'webview-gone') return this.#end(request.id);
    if (request.kind === 'webview-act') return act(guest, request);
    if (request.kind === 'webview-run') return guest.executeJavaScript(request.code ?? '');
    // Only captures get this far. The size has to be set before the picture is taken.
    if (request.size) guest.setPageSize(request.size);
    return (await guest.capturePage()).toPNG();
  }

  #end(id: number): void {
    const guest = this.#guests.get(id);
    // Removed first, so that ending the same guest again does nothing. Closing isn't awaited, and
    // the guest is marked as destroyed at once.
    this.#guests.delete(id);
    void guest?.closePage(false);
    guest?.markDestroyed();
  }
}

const SETTLE_MS = 150;

/** Performs an action of the `<webview>` element, and returns the new state of its page. */
async function act(guest: Guest, { action, url = '', x = 0, y = 0 }: GuestRequest) {
  // Without an action, the steps below are skipped and only the state is read.
  const page = await guest.page;
  let failure: { errorCode: number; errorDescription: string } | undefined;
  if (action === 'load') {
    // A failed load becomes part of the returned state instead of rejecting the request.
    await guest.loadURL(url).catch(({ code, errno }) => {
      failure = { errorCode: errno, errorDescription: code };
    });
  }
  if (action === 'reload') await page.reload().catch(() => {});
  if (action === 'back') await page.goBack().catch(() => {});
  if (action === 'forward') await page.goForward().catch(() => {});
  if (action === 'click') {
    guest.emit('input-event', hostEvent({}), { type: 'mouseDown' });
    await page.mouse.click(x, y);
    // Gives the click time to start a navigation. Without the pause, the next line could return at
    // once, because the old page still counts as loaded.
    await page.waitForTimeout(SETTLE_MS);
    await page.waitForLoadState().catch(() => {});
  }
  const session = await page.context().newCDPSession(page);
  // With three entries and the current index 1, going back is impossible, because only the empty
  // page precedes it, but going forward is possible, since 1 < 2.
  const { currentIndex, entries } = await session.send('Page.getNavigationHistory');
  await session.detach();
  const icon = await page
    .evaluate(() => document.querySelector<HTMLLinkElement>('link[rel~=icon]')?.href ?? null)
    .catch(() => null);
  return {
    url: page.url(),
    title: await page.title().catch(() => ''),
    icon,
    // The first entry in the history is the empty page that every view starts with.
    back: currentIndex > 1,
    forward: currentIndex < entries.length - 1,
    failure,
  };
}
