import { useState } from 'react';

/** Equal by their JSON text, in which the order of members counts. */
const sameValue = (a: unknown, b: unknown): boolean => a === b || JSON.stringify(a) === JSON.stringify(b);

/** The fields whose new value differs from the stored one. */
export const changedKeys = <T extends object>(base: T | null, over: Partial<T>): (keyof T)[] =>
  base
    ? (Object.keys(over) as (keyof T)[]).filter(
        (key) => over[key] !== undefined && !sameValue(over[key], base[key]),
      )
    : [];

export function withOverride<T extends object, K extends keyof T>(
  base: T | null,
  over: Partial<T>,
  key: K,
  value: T[K],
): Partial<T> {
  if (!base || !sameValue(base[key], value)) return { ...over, [key]: value };
  const { [key]: _dropped, ...rest } = over;
  return rest as Partial<T>;
}

/**
 * What is left to save once `sent` is stored. A field that was changed again meanwhile keeps its edit; so does one that
 * was put back, since the stored value is now the other one.
 */
export function afterSave<T extends object>(base: T, over: Partial<T>, sent: Partial<T>): Partial<T> {
  const stored = { ...base, ...sent };
  const wanted = { ...base, ...over };
  return Object.fromEntries(
    Object.entries(wanted).filter(([key, value]) => !sameValue(value, stored[key as keyof T])),
  ) as Partial<T>;
}

/** The edits of one section, as what differs from its stored record. */
export function usePatchForm<T extends object>(base: T | null) {
  const [over, setOver] = useState<Partial<T>>({});
  const changed = changedKeys(base, over);
  return {
    value: base && { ...base, ...over },
    over,
    changed,
    count: changed.length,
    patch: Object.fromEntries(changed.map((key) => [key, over[key]])) as Partial<T>,
    set: <K extends keyof T>(key: K, value: T[K]) => setOver((now) => withOverride(base, now, key, value)),
    reset: (keys?: (keyof T)[]) =>
      setOver((now) =>
        keys
          ? (Object.fromEntries(
              Object.entries(now).filter(([key]) => !keys.includes(key as keyof T)),
            ) as Partial<T>)
          : {},
      ),
    /** To be called with what was sent as soon as it is stored, before the base changes. */
    stored: (sent: Partial<T>) => base && setOver((now) => afterSave(base, now, sent)),
  };
}
