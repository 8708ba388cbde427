/** `sessionStorage` lasts as long as the window, across reloads of its page. */
type Place = 'localStorage' | 'sessionStorage';

/** Page storage that may be full, forbidden or filled by someone else: reads find nothing, writes are dropped. */
export function readStored(key: string, place: Place = 'localStorage'): string | null {
  try {
    return window[place].getItem(key);
  } catch {
    return null;
  }
}

const FLUSH_DELAY_MS = 2_000;
let flushing = false;

/** A crash or a power cut would take what Chromium holds back, among it what the person has just written. */
function flushSoon(): void {
  const { bolmBridge } = window;
  if (flushing || !bolmBridge) return;
  flushing = true;
  setTimeout(() => {
    flushing = false;
    bolmBridge.flushStorage();
  }, FLUSH_DELAY_MS);
}

/** People whose accounts are gone. */
const gone = new Set<string>();
const isOfGone = (key: string): boolean => key.split(/[.:]/).some((part) => gone.has(part));

/** Removes all that is kept under somebody's id. What their last views still write is not kept any more. */
export function forgetStoredOf(userId: string): void {
  gone.add(userId);
  try {
    for (const key of Object.keys(localStorage)) if (isOfGone(key)) writeStored(key, null);
  } catch {
    // Forbidden storage holds nothing.
  }
}

export function writeStored(key: string, value: string | null, place: Place = 'localStorage'): void {
  try {
    if (value === null || isOfGone(key)) window[place].removeItem(key);
    else window[place].setItem(key, value);
    if (place === 'localStorage') flushSoon();
  } catch {
    // Nothing depends on it: the person only loses a convenience.
  }
}

/** Ids that may become part of a storage key or be read back from a stored record. */
export const isStorableId = (value: unknown): value is string =>
  typeof value === 'string' && /^[A-Za-z0-9_-]{1,80}$/.test(value);
