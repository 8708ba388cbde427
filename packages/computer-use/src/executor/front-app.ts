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
 * Whoever allows something in the chat or a dialog brings this application to the front, where no agent may act. What
 * they have allowed is meant for the app that was there when the agent asked: the answer brings it back.
 */
export async function rememberFront(tool: string): Promise<() => Promise<void>> {
  const before = IN_FRONT.includes(tool) ? await frontPid() : undefined;
  return async () => {
    const own = ownPids();
    if (!before || own.has(before) || !own.has((await frontPid()) ?? 0)) return;
    // Where that fails, the tool is refused as ever.
    await desktopTools.focusWindow(before).catch(() => {});
    await wait(COMES_MS);
  };
}
