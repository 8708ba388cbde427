import { getState, subscribeStore } from '@/store/state';

const TRY_EVERY_MS = 100;
const MOST_TRIES = 50;
const MODIFIERS = ['Control', 'Meta', 'Alt', 'Shift'];

/**
 * Menu and tray press the page's own keys, also in a window that they have just opened. The last such key waits
 * until the workspace stands; one that comes before a sign-in is dropped.
 */
export function keepEarlyKey(): void {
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

/** The views that listen for the key may still be loading. */
function pressUntilTaken({ key, code, ctrlKey, metaKey, altKey, shiftKey }: KeyboardEvent): void {
  const press = { key, code, ctrlKey, metaKey, altKey, shiftKey, bubbles: true, cancelable: true };
  let tries = 0;
  const timer = setInterval(() => {
    const taken = !document.body.dispatchEvent(new KeyboardEvent('keydown', press));
    if (taken || ++tries === MOST_TRIES) clearInterval(timer);
  }, TRY_EVERY_MS);
}
