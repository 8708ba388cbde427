import { globalShortcut } from 'electron';

let held: string | null = null;
let taken = false;

/** Another program has the shortcut: nobody may be told that it stops anything here. */
export const isStopKeyTaken = (): boolean => taken;

/** Takes the shortcut from all other applications, or gives it back. */
export function holdStopKey(accelerator: string | null, pressed: () => void): void {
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
