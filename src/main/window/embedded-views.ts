import { type BrowserWindow, session, type WebContents, type WebPreferences } from 'electron';
import { isPreviewAddress } from './address-rules';
import { guardPermissions } from './permissions';
import { openInBrowser, restrictNavigation } from './restrict-navigation';

const PREVIEW_DOMAINS = ['preview.zavi-bolm.example', 'preview-dev.zavi-bolm.example'];
const PARTITION = 'persist:previews';

/** Deletes the previews' sign-in cookies and their cache. Other data that their pages have stored is kept. */
export function forgetPreviewSignIns(): void {
  const previews = session.fromPartition(PARTITION);
  previews.clearStorageData({ storages: ['cookies'] }).catch(() => {});
  previews.clearCache().catch(() => {});
}

/** Decides which addresses embedded views may show, both at first and when they navigate. */
const mayShow = (address: string): boolean => isPreviewAddress(address, PREVIEW_DOMAINS);

/** Returns whether the page loads a preview only to take its picture. It marks such elements with `disableDialogs`. */
const isUnseen = (params: Record<string, string>): boolean =>
  /\bdisableDialogs=yes\b/.test(params.webpreferences ?? '');

/** Prevents a preview that the person doesn't see from playing sound, downloading files and opening the browser. */
function keepSilent(view: WebContents): void {
  view.setAudioMuted(true);
  restrictNavigation(view, mayShow, () => {});
  const refuse = (event: { preventDefault(): void }, _item: unknown, from: WebContents) => {
    if (from === view) event.preventDefault();
  };
  const { session } = view;
  session.on('will-download', refuse);
  view.once('destroyed', () => session.off('will-download', refuse));
}

const PRESSES = new Set(['mouseDown', 'rawKeyDown', 'keyDown', 'gestureTap']);
/** For this long after a click or key press, what an embedded page does counts as requested by the person. */
const PRESS_COUNTS_MS = 5000;

/** The person's last click or key press in each view. */
const presses = new WeakMap<WebContents, { at: number; spent: boolean }>();

function freshPress(view: WebContents) {
  const press = presses.get(view);
  return press && Date.now() - press.at <= PRESS_COUNTS_MS ? press : undefined;
}

/** Lets a view open one page in the browser after each click or key press, but none without. */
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

/** Permissions that a view has after a click or key press. Copy buttons, films and games need them. */
const BY_PRESS = new Set(['clipboard-sanitized-write', 'fullscreen', 'pointerLock']);

const mayByPress = (view: WebContents | null, permission: string): boolean =>
  view !== null && BY_PRESS.has(permission) && freshPress(view) !== undefined;

/** Restricts embedded views to agents' previews, and keeps these from accessing the application. */
export function guardWebviews(window: BrowserWindow): void {
  const page = window.webContents;
  let unseen = false;
  page.on('will-attach-webview', (event, preferences, params) => {
    if (!mayShow(params.src ?? '')) event.preventDefault();
    unseen = isUnseen(params);
    // The attributes of the element could set any preference, so all of them are removed.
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
  // Follows `will-attach-webview` before another view can be attached, so `unseen` is about this view.
  page.on('did-attach-webview', (_event, view) => {
    if (unseen) keepSilent(view);
    else restrictNavigation(view, mayShow, leaveByPress(view));
    guardPermissions(view.session, mayByPress);
  });
}
