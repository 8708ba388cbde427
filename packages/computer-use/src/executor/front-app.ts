import { setTimeout as wait } from 'node:timers/promises';
import { ownPids } from '../own-pids';
import { desktopTools } from '../tools/all-tools';

/** They see or operate whatever is in front. */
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
/** By then the system has brought the app forward. */
const COMES_MS = 300;

const frontPid = async (): Promise<number | undefined> =>
  (await desktopTools.screenSnapshot().catch(() => null))?.front?.pid;

/**
 * What a person allows is meant for the app that was in front when the agent asked: the answer brings it back. Whoever
 * has answered in the chat or a dialog stands before this application, where no agent may act, and whoever has answered
 * at the island may write elsewhere by now.
 */
export async function rememberFront(tool: string): Promise<() => Promise<void>> {
  const before = IN_FRONT.includes(tool) ? await frontPid() : undefined;
  return async () => {
    if (!before || ownPids().has(before) || (await frontPid()) === before) return;
    // Where that fails, the tool judges what is there now.
    await desktopTools.focusWindow(before).catch(() => {});
    await wait(COMES_MS);
  };
}
