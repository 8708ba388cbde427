import { app, type WebContents } from 'electron';
import { listen } from '../ipc/door';
import { sendTo } from '../ipc/windows';

/** A line that hangs keeps nobody from quitting. What is left then, the page offers at the next start. */
const LONGEST_MS = 5000;

/** What the page is just telling the service: messages, the end of a call. */
let isOpen = false;
let done = () => {};

function follow(open: boolean): void {
  isOpen = open;
  if (!open) done();
}

export const followOpenWork = (): void => listen('bolm:open-work', follow);

/** A page that crashed or starts anew has nothing on its way any more. */
export function forgetWorkOf(page: WebContents): void {
  page.on('render-process-gone', () => follow(false));
  page.on('did-navigate', () => follow(false));
}

/**
 * Lets the page send what the person has written, and end their call, before its window goes, and quits then.
 * False when there is nothing to wait for, also for who asks a second time.
 */
export function finishAtQuit(): boolean {
  if (!isOpen) return false;
  isOpen = false;
  const timer = setTimeout(() => done(), LONGEST_MS);
  done = () => {
    clearTimeout(timer);
    done = () => {};
    app.quit();
  };
  sendTo('main', 'bolm:voice-event', { type: 'interrupt', reason: 'background' });
  return true;
}
