import { getState, subscribeStore } from '@/store/state';

const TRY_EVERY_MS = 100;
const MOST_TRIES = 50;
const MODIFIERS = ['Control', 'Meta', 'Alt', 'Shift'];

/**
 * Keeps the last shortcut that arrives before the workspace is ready, and repeats it afterwards. The menu and the tray
 * send shortcuts even to a window that is still loading. If the person has to sign in first, the shortcut is dropped.
 */
export function repeatEarlyShortcut(): void {
  let early: KeyboardEvent | null = null;
  const keep = (event: KeyboardEvent) => {
    if ((event.ctrlKey || event.metaKey) && !MODIFIERS.includes(event.key)) early = event;
  };
  window.addEventListener('keydown', keep, true);
  const end = subscribeStore(() => {
    const { phase, loading } = getState();
    if (phase === 'boot' || (phase === 'ready' && loading)) return;
    end();
    window.removeEventListener('keydown', keep, true);
    if (phase === 'ready' && early && !early.defaultPrevented) pressUntilTaken(early);
  });
}

/** Repeats a key press until a view handles it, because that view may still be loading. */
function pressUntilTaken({ key, code, ctrlKey, metaKey, altKey, shiftKey }: KeyboardEvent): void {
  const press = { key, code, ctrlKey, metaKey, altKey, shiftKey, bubbles: true, cancelable: true };
  let tries = 0;
  const timer = setInterval(() => {
    const taken = !document.body.dispatchEvent(new KeyboardEvent('keydown', press));
    if (taken || ++tries === MOST_TRIES) clearInterval(timer);
  }, TRY_EVERY_MS);
}
