import { agentInputRecent } from 'computer-use/agent-input';
import { isScreenLocked } from 'computer-use/policy/screen-lock';
import { type BrowserWindow, powerMonitor } from 'electron';
import { sendTo } from '../ipc/windows';

const ATTENTIVE_IDLE_S = 120;
const CHECK_EVERY_MS = 15_000;

/** Returns whether the person can probably see the window, even if it doesn't have the focus. */
export function attentiveNow(window: BrowserWindow): boolean {
  if (window.isDestroyed() || !window.isVisible() || window.isMinimized()) return false;
  // Input from just before the screen was locked doesn't count.
  if (isScreenLocked()) return false;
  // While an agent operates the computer, focus and idle time say nothing about the person.
  if (agentInputRecent(ATTENTIVE_IDLE_S * 1000)) return false;
  if (window.isFocused()) return true;
  try {
    return powerMonitor.getSystemIdleTime() < ATTENTIVE_IDLE_S;
  } catch {
    return false;
  }
}

export function reportAttentive(window: BrowserWindow): void {
  let last: boolean | null = null;
  const report = () => {
    const now = attentiveNow(window);
    if (now === last) return;
    last = now;
    sendTo('main', 'bolm:focus-changed', now);
  };
  window.on('focus', report);
  window.on('blur', report);
  window.on('show', report);
  window.on('hide', report);
  window.on('minimize', report);
  window.on('restore', report);
  const timer = setInterval(report, CHECK_EVERY_MS);
  window.once('closed', () => clearInterval(timer));
}
