import { setTimeout as wait } from 'node:timers/promises';
import { ownPids } from '../own-pids';
import { desktopTools } from '../tools/all-tools';

/** Tools that see or operate the app in front. */
const IN_FRONT = [
  'os_screenshot',
  'os_get_focused_window',
  'os_scan_elements',
  'os_mouse_click',
  'os_click',
  'os_scroll',
  'os_type',
  'os_keyboard_type',
  'os_keyboard_press',
];
/** How long the system takes to bring an app to the front. */
const COMES_MS = 300;

const frontPid = async (): Promise<number | undefined> =>
  (await desktopTools.screenSnapshot().catch(() => null))?.front?.pid;

/**
 * Remembers the app in front, for which the action is meant. Returns a function that brings it back after the person's
 * approval: this application may be in front then, because they answered there, or another one in which they work.
 */
export async function rememberFront(tool: string): Promise<() => Promise<void>> {
  const before = IN_FRONT.includes(tool) ? await frontPid() : undefined;
  return async () => {
    if (!before || ownPids().has(before) || (await frontPid()) === before) return;
    // If that fails, the tool checks the app that is in front instead.
    await desktopTools.focusWindow(before).catch(() => {});
    await wait(COMES_MS);
  };
}
