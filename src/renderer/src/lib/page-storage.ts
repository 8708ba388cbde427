/** Page storage that may be full, forbidden or filled by someone else: reads find nothing, writes are dropped. */
export function readStored(key: string): string | null {
  try {
    return localStorage.getItem(key);
  } catch {
    return null;
  }
}

export function writeStored(key: string, value: string | null): void {
  try {
    if (value === null) localStorage.removeItem(key);
    else localStorage.setItem(key, value);
  } catch {
    // Nothing depends on it: the person only loses a convenience.
  }
}

/** Ids that may become part of a storage key or be read back from a stored record. */
export const isStorableId = (value: unknown): value is string =>
  typeof value === 'string' && /^[A-Za-z0-9_-]{1,80}$/.test(value);
