/** `sessionStorage` lasts as long as the window, across reloads of its page. */
type Place = 'localStorage' | 'sessionStorage';

/** Returns null if there is no such value, or if the storage can't be read. */
export function readStored(key: string, place: Place = 'localStorage'): string | null {
  try {
    return window[place].getItem(key);
  } catch {
    return null;
  }
}

const FLUSH_DELAY_MS = 2_000;
let flushing = false;

/** Chromium delays writes to disk. A crash or power cut would lose them, for example what the person just wrote. */
function flushSoon(): void {
  const { bolmBridge } = window;
  if (flushing || !bolmBridge) return;
  flushing = true;
  setTimeout(() => {
    flushing = false;
    bolmBridge.flushStorage();
  }, FLUSH_DELAY_MS);
}

/** The ids of people whose accounts were deleted. */
const deletedOwners = new Set<string>();
const isOfDeletedOwner = (key: string): boolean => key.split(/[.:]/).some((part) => deletedOwners.has(part));

/** Removes all entries whose key contains the user's id. Views that are still closing can't store new ones. */
export function forgetStoredOf(userId: string): void {
  deletedOwners.add(userId);
  try {
    for (const key of Object.keys(localStorage)) if (isOfDeletedOwner(key)) writeStored(key, null);
  } catch {
    // If the storage can't be accessed, nothing was stored in it either.
  }
}

/** The keys of pictures of previews. */
export const PICTURE_PREFIX = 'bolm.previewShot.';

/** If the storage is full, pictures make room for everything else, such as drafts and unsent messages. */
function setItem(storage: Storage, key: string, value: string): void {
  try {
    storage.setItem(key, value);
  } catch (failure) {
    const isPicture = (each: string) => each.startsWith(PICTURE_PREFIX);
    const picture = Object.keys(storage).find(isPicture);
    if (!picture || isPicture(key)) throw failure;
    storage.removeItem(picture);
    setItem(storage, key, value);
  }
}

export function writeStored(key: string, value: string | null, place: Place = 'localStorage'): void {
  try {
    if (value === null || isOfDeletedOwner(key)) window[place].removeItem(key);
    else setItem(window[place], key, value);
    if (place === 'localStorage') flushSoon();
  } catch {
    // The storage is full or can't be accessed. The person only loses a convenience.
  }
}

/** Returns whether an id may become part of a storage key or be read from a stored record. */
export const isStorableId = (value: unknown): value is string =>
  typeof value === 'string' && /^[A-Za-z0-9_-]{1,80}$/.test(value);
