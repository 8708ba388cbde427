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

export const changedFields = <T extends object>(base: T | null, over: Partial<T>): Partial<T> =>
  Object.fromEntries(changedKeys(base, over).map((key) => [key, over[key]])) as Partial<T>;

/** For a record that is stored as a whole: only what the person has changed goes over how it stands by now. */
export const overNewest = <T extends object>(before: T, values: T, newest: T): T => ({
  ...newest,
  ...changedFields(before, values),
});

/** The service stores texts without the blanks around them. */
const asStored = (value: unknown): unknown => (typeof value === 'string' ? value.trim() : value);

/** Of what the person is about to replace, what others have changed since `before`. */
export function overtakenKeys<T extends object>(before: T, edits: Partial<T>, newest: T): (keyof T)[] {
  return changedKeys(before, newest).filter(
    (key) => key in edits && !sameValue(asStored(edits[key]), asStored(newest[key])),
  );
}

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
  /** What stood in a field when the person began to change it: the base may have moved on since. */
  const [known, setKnown] = useState<Partial<T>>({});
  const changed = changedKeys(base, over);
  const patch = changedFields(base, over);
  return {
    value: base && { ...base, ...over },
    over,
    changed,
    count: changed.length,
    patch,
    set: <K extends keyof T>(key: K, value: T[K]) => {
      if (base && !(key in over && key in known)) setKnown((now) => ({ ...now, [key]: base[key] }));
      setOver((now) => withOverride(base, now, key, value));
    },
    reset: (keys?: (keyof T)[]) =>
      setOver((now) =>
        keys
          ? (Object.fromEntries(
              Object.entries(now).filter(([key]) => !keys.includes(key as keyof T)),
            ) as Partial<T>)
          : {},
      ),
    /** To be called with what was sent as soon as it is stored, before the base changes. */
    stored: (sent: Partial<T>) => {
      if (!base) return;
      setKnown({});
      setOver((now) => afterSave(base, now, sent));
    },
    /** Of what the person is about to replace, what others have changed unseen. Named once: then it is known. */
    overtaken: (newest: T): (keyof T)[] => {
      setKnown(newest);
      return overtakenKeys({ ...base, ...known } as T, patch, newest);
    },
  };
}
