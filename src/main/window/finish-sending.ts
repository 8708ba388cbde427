import type { WebContents } from 'electron';
import { listen } from '../ipc/door';
import { sendTo } from '../ipc/windows';

/** A line that hangs keeps nobody from quitting. What is left then, the page offers at the next start. */
const LONGEST_MS = 5000;

let sending = false;
let sent = () => {};

function follow(isSending: boolean): void {
  sending = isSending;
  if (!sending) sent();
}

export const followSending = (): void => listen('bolm:sending', follow);

/** A page that crashed or starts anew has nothing on its way any more. */
export function forgetSendingOf(page: WebContents): void {
  page.on('render-process-gone', () => follow(false));
  page.on('did-navigate', () => follow(false));
}

/**
 * Lets the page send what the person has written, and end their call, before its window goes, and calls `go` then.
 * False when there is nothing to wait for, also for who asks a second time.
 */
export function finishSending(go: () => void): boolean {
  if (!sending) return false;
  sending = false;
  const timer = setTimeout(() => sent(), LONGEST_MS);
  sent = () => {
    clearTimeout(timer);
    sent = () => {};
    go();
  };
  sendTo('main', 'bolm:voice-event', { type: 'interrupt', reason: 'background' });
  return true;
}
