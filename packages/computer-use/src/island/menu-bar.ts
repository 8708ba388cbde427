import { screen, systemPreferences } from 'electron';
import { runHelper } from '../desktop/helpers';
import type { NotchRoom } from './wing';

const OTHER_APP = 'NSWorkspaceDidActivateApplicationNotification';
/** How long an app that has come to the front may take to build its menus. */
const SETTLE_MS = 400;

let room: NotchRoom | null = null;
let outdated = true;
let looks = 0;
let following = false;

/** Returns the free width of the menu bar beside the notch; null until it has been measured. */
export const roomBesideNotch = (): NotchRoom | null => room;

/** Measures the free width beside the notch again if it may have changed, and then calls `draw`. */
export async function lookBesideNotch(draw: () => void): Promise<void> {
  followMenus(draw);
  if (!outdated) return;
  outdated = false;
  looks += 1;
  const own = looks;
  const found = await measure();
  if (own !== looks) return;
  room = found;
  draw();
}

function followMenus(draw: () => void): void {
  if (following) return;
  following = true;
  screen.on('display-metrics-changed', () => {
    outdated = true;
  });
  systemPreferences.subscribeWorkspaceNotification(OTHER_APP, () =>
    setTimeout(() => {
      outdated = true;
      draw();
    }, SETTLE_MS),
  );
}

async function measure(): Promise<NotchRoom | null> {
  try {
    const { displays } = (await runHelper('screen-info', [], 3000)) as { displays: { room?: NotchRoom }[] };
    // Only the built-in display has a notch.
    return displays.find((display) => display.room)?.room ?? null;
  } catch {
    return null;
  }
}
