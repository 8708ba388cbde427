import { hostEvent } from './face';
import { WebContents } from './web-contents';

export interface GuestRequest {
  kind: 'webview-probe' | 'webview-run' | 'webview-capture' | 'webview-gone';
  id: number;
  url: string;
  code?: string;
  size?: { width: number; height: number };
}

/** The embedded views of a page. Each has contents of its own, whose real page starts when it is needed. */
export class Guests {
  #owner: WebContents;
  #guests = new Map<number, WebContents>();

  constructor(owner: WebContents) {
    this.#owner = owner;
    owner.once('destroyed', () => {
      for (const id of this.#guests.keys()) this.#end(id);
    });
  }

  attach(preferences: Electron.WebPreferences, params: Record<string, string>) {
    const event = hostEvent({});
    this.#owner.emit('will-attach-webview', event, preferences, params);
    if (event.defaultPrevented) return undefined;
    const partition = preferences.partition ?? params.partition ?? '';
    const guest = new WebContents({ window: null, preferences: { ...preferences, partition } });
    this.#guests.set(guest.id, guest);
    this.#owner.emit('did-attach-webview', hostEvent({}), guest);
    return { id: guest.id, params };
  }

  async answer(request: GuestRequest): Promise<unknown> {
    const guest = this.#guests.get(request.id);
    if (!guest) return undefined;
    if (request.kind === 'webview-gone') return this.#end(request.id);
    if (request.kind === 'webview-probe') return probe(request.url);
    if (guest.getURL() !== request.url) await guest.loadURL(request.url);
    if (request.kind === 'webview-run') return guest.executeJavaScript(request.code ?? '');
    if (request.size) guest.setPageSize(request.size);
    return (await guest.capturePage()).toPNG();
  }

  #end(id: number): void {
    const guest = this.#guests.get(id);
    this.#guests.delete(id);
    void guest?.closePage(false);
    guest?.markDestroyed();
  }
}

async function probe(url: string): Promise<{ errorCode: number; errorDescription: string } | undefined> {
  try {
    await fetch(url, { method: 'HEAD', signal: AbortSignal.timeout(15_000) });
    return undefined;
  } catch {
    return { errorCode: -102, errorDescription: 'ERR_CONNECTION_REFUSED' };
  }
}
