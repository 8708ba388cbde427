import { listen } from '../ipc/door';

/** A line that hangs keeps nobody from quitting. What is left then, the page offers at the next start. */
const LONGEST_MS = 5000;

let sending = false;
let sent = () => {};

export function followSending(): void {
  listen('bolm:sending', (isSending) => {
    sending = isSending;
    if (!sending) sent();
  });
}

/**
 * Lets the page send what the person has written before its window goes, and calls `go` then. False when there is
 * nothing to wait for, also for who asks a second time.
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
  return true;
}
