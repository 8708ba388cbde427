import { app, type WebContents } from 'electron';
import { listen } from '../ipc/door';
import { sendTo } from '../ipc/windows';

/** Longest delay of quitting. Messages that haven't been sent by then are offered again at the next start. */
const LONGEST_MS = 5000;

/** Whether the page is still sending something to the service, such as messages or the end of a call. */
let isSending = false;
let done = () => {};

function setSending(sending: boolean): void {
  isSending = sending;
  if (!sending) done();
}

export const trackOpenWork = (): void => listen('bolm:open-work', setSending);

/** Stops waiting for a page that has crashed or reloads, because it no longer sends anything. */
export function resetOpenWorkOnReload(page: WebContents): void {
  page.on('render-process-gone', () => setSending(false));
  page.on('did-navigate', () => setSending(false));
}

/**
 * Lets the page send the person's messages and end their call before its window closes, then quits. Returns false if
 * there is nothing to wait for, or if the person quits a second time.
 */
export function finishAtQuit(): boolean {
  if (!isSending) return false;
  isSending = false;
  const timer = setTimeout(() => done(), LONGEST_MS);
  done = () => {
    clearTimeout(timer);
    done = () => {};
    app.quit();
  };
  sendTo('main', 'bolm:voice-event', { type: 'interrupt', reason: 'background' });
  return true;
}
