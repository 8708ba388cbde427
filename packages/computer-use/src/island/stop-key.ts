import { globalShortcut } from 'electron';

let held: string | null = null;
let taken = false;

/** Whether another program has the stop shortcut. If so, the person must not be told that it stops agents. */
export const isStopKeyTaken = (): boolean => taken;

/** Registers this global shortcut instead of the previous one, or releases it for null. */
export function registerStopKey(accelerator: string | null, pressed: () => void): void {
  if (accelerator === held) return;
  if (held && !taken) globalShortcut.unregister(held);
  held = accelerator;
  taken = false;
  if (!accelerator) return;
  try {
    taken = !globalShortcut.register(accelerator, pressed);
    if (taken) console.warn('[Island] Shortcut taken:', accelerator);
  } catch (error) {
    taken = true;
    console.warn('[Island] Shortcut:', error);
  }
}
