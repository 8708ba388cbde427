import { CALL_FRAME, callSize } from '@shared/voice/call-window';
import { paintedHex } from 'bolm-ui/theme/painted-color';
import { getBridge } from '@/store/state';

const CHECK_MS = 50;

export interface CallWindow {
  root: HTMLElement;
  view: Window;
}

/** The call's window. There is at most one. */
let open: Window | null = null;

export const sizeCallWindow = (wide: boolean): void =>
  void getBridge()
    ?.voice.sizeCall(wide)
    .catch(() => {});

/**
 * Opens the call's window, or reuses the open one. Calls `onReady` once the call can be rendered into it, and `onGone`
 * when the person has closed it. Returns a function that stops watching it, or null if no window could be opened.
 */
export function openCallWindow(
  wide: boolean,
  onReady: (window: CallWindow) => void,
  onGone: () => void,
): (() => void) | null {
  const { width, height } = callSize(wide);
  if (open && !open.closed) {
    if (open.outerWidth !== width) sizeCallWindow(wide);
  } else {
    const background = paintedHex('var(--bw-bg)')?.slice(1);
    const features = `width=${width},height=${height}${background ? `,bg=${background}` : ''}`;
    open = window.open(new URL('call.html', location.href), CALL_FRAME, features);
  }
  const view = open;
  if (!view) return null;
  view.focus();
  let page: Document | null = null;
  const check = () => {
    // The person has closed or reloaded the window, so its content is gone.
    if (view.closed || (page && view.document !== page)) return onGone();
    const root = !page && view.bolmCallReady && view.document.getElementById('root');
    if (!root) return;
    page = view.document;
    page.documentElement.dataset.platform = document.documentElement.dataset.platform;
    onReady({ root, view });
  };
  const timer = setInterval(check, CHECK_MS);
  check();
  return () => clearInterval(timer);
}

export function closeCallWindow(): void {
  const view = open;
  open = null;
  view?.close();
}

/** Brings the call's window to the front. */
export function showCallWindow(): void {
  const voice = getBridge()?.voice;
  if (voice) void voice.focusCall('call').catch(() => {});
  else open?.focus();
}
