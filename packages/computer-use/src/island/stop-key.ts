import { globalShortcut } from 'electron';

let held: string | null = null;

/** Takes the shortcut from all other applications, or gives it back. */
export function holdStopKey(accelerator: string | null, pressed: () => void): void {
  if (accelerator === held) return;
  if (held) globalShortcut.unregister(held);
  held = accelerator;
  if (!accelerator) return;
  try {
    if (!globalShortcut.register(accelerator, pressed)) console.warn('[Island] Shortcut taken:', accelerator);
  } catch (error) {
    console.warn('[Island] Shortcut:', error);
  }
}
