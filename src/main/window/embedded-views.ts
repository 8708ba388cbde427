import { type BrowserWindow, session, type WebContents, type WebPreferences } from 'electron';
import { isPreviewAddress } from './address-rules';
import { keepTo, openInBrowser } from './keep-to';
import { guardPermissions } from './permissions';

const PREVIEW_DOMAINS = ['preview.zavi-bolm.example', 'preview-dev.zavi-bolm.example'];
const PARTITION = 'persist:previews';

/** A preview's cookie says who may see it, and the cache what was seen. What else its page keeps stays. */
export function forgetPreviewSignIns(): void {
  const previews = session.fromPartition(PARTITION);
  previews.clearStorageData({ storages: ['cookies'] }).catch(() => {});
  previews.clearCache().catch(() => {});
}

/** The one place that says what an embedded view may show; its navigations are held to the same rule. */
const mayShow = (address: string): boolean => isPreviewAddress(address, PREVIEW_DOMAINS);

/** The page loads some previews only to take their picture. It says so by the element's own wish for no dialogs. */
const isUnseen = (params: Record<string, string>): boolean =>
  /\bdisableDialogs=yes\b/.test(params.webpreferences ?? '');

/** Nobody looks at it: it makes no sound, saves nothing, and nothing that it does opens a browser. */
function keepSilent(view: WebContents): void {
  view.setAudioMuted(true);
  keepTo(view, mayShow, () => {});
  const refuse = (event: { preventDefault(): void }, _item: unknown, from: WebContents) => {
    if (from === view) event.preventDefault();
  };
  const { session } = view;
  session.on('will-download', refuse);
  view.once('destroyed', () => session.off('will-download', refuse));
}

const PRESSES = new Set(['mouseDown', 'rawKeyDown', 'keyDown', 'gestureTap']);
/** A page may take a moment to answer. */
const PRESS_COUNTS_MS = 5000;

/** The person's last press in each view. */
const presses = new WeakMap<WebContents, { at: number; spent: boolean }>();

function freshPress(view: WebContents) {
  const press = presses.get(view);
  return press && Date.now() - press.at <= PRESS_COUNTS_MS ? press : undefined;
}

/** Each press can lead to one page in the browser; by itself the view opens none. */
function leaveByPress(view: WebContents): (address: string) => void {
  view.on('input-event', (_event, { type }) => {
    if (PRESSES.has(type)) presses.set(view, { at: Date.now(), spent: false });
  });
  return (address) => {
    const press = freshPress(view);
    if (!press || press.spent) return;
    press.spent = true;
    openInBrowser(address);
  };
}

/** Copy buttons, films and games need these. */
const BY_PRESS = new Set(['clipboard-sanitized-write', 'fullscreen', 'pointerLock']);

const mayByPress = (view: WebContents | null, permission: string): boolean =>
  view !== null && BY_PRESS.has(permission) && freshPress(view) !== undefined;

/** Embedded views show agents' previews only, with nothing of the application's within their reach. */
export function guardWebviews(window: BrowserWindow): void {
  const page = window.webContents;
  let unseen = false;
  page.on('will-attach-webview', (event, preferences, params) => {
    if (!mayShow(params.src ?? '')) event.preventDefault();
    unseen = isUnseen(params);
    // The element's own attributes may ask for anything here, so nothing of it stays.
    for (const name of Object.keys(preferences)) delete preferences[name as keyof WebPreferences];
    Object.assign(preferences, {
      nodeIntegration: false,
      nodeIntegrationInSubFrames: false,
      contextIsolation: true,
      sandbox: true,
      webSecurity: true,
      partition: PARTITION,
      zoomFactor: page.getZoomFactor(),
      ...(unseen && { disableDialogs: true }),
    } satisfies WebPreferences);
    params.partition = PARTITION;
  });
  // Follows at once, before another view can ask.
  page.on('did-attach-webview', (_event, view) => {
    if (unseen) keepSilent(view);
    else keepTo(view, mayShow, leaveByPress(view));
    guardPermissions(view.session, mayByPress);
  });
}
