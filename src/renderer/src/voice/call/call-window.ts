import { CALL_FRAME, callSize } from '@shared/voice/call-window';
import { paintedHex } from 'bolm-ui/theme/painted-color';
import { getBridge } from '@/store/state';

const CHECK_MS = 50;

export interface CallWindow {
  root: HTMLElement;
  view: Window;
}

/** There is never more than one. */
let open: Window | null = null;

export const sizeCallWindow = (wide: boolean): void =>
  void getBridge()
    ?.voice.sizeCall(wide)
    .catch(() => {});

/**
 * Opens the call's window, or takes the one that is open. `onReady` hears once it can be drawn into, `onGone` when
 * the person has closed it. Gives what ends the watch; null when there can be no window.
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
    // Closed, or loaded anew: what was drawn there is gone.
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

/** Brings the call forward. */
export function showCallWindow(): void {
  const voice = getBridge()?.voice;
  if (voice) void voice.focusCall('call').catch(() => {});
  else open?.focus();
}
