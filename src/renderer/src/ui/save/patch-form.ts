import { useState } from 'react';

/** Compares values by their JSON text, so objects with another order of keys differ. */
const sameValue = (a: unknown, b: unknown): boolean => a === b || JSON.stringify(a) === JSON.stringify(b);

/** Returns the fields whose new value differs from the stored one. */
export const changedKeys = <T extends object>(base: T | null, over: Partial<T>): (keyof T)[] =>
  base
    ? (Object.keys(over) as (keyof T)[]).filter(
        (key) => over[key] !== undefined && !sameValue(over[key], base[key]),
      )
    : [];

export const changedFields = <T extends object>(base: T | null, over: Partial<T>): Partial<T> =>
  Object.fromEntries(changedKeys(base, over).map((key) => [key, over[key]])) as Partial<T>;

/** Applies only the person's own changes to the newest version of a record that is stored as a whole. */
export const rebaseEdits = <T extends object>(before: T, values: T, newest: T): T => ({
  ...newest,
  ...changedFields(before, values),
});

/** Trims texts, because the service stores them without the spaces around them. */
const asStored = (value: unknown): unknown => (typeof value === 'string' ? value.trim() : value);

/** Returns the edited fields that others have changed since `before`, and that saving would overwrite. */
export function conflictingKeys<T extends object>(before: T, edits: Partial<T>, newest: T): (keyof T)[] {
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
 * Returns the edits that remain once `sent` is stored. A field that was edited again during the save keeps its edit,
 * even if it was changed back to the old value.
 */
export function afterSave<T extends object>(base: T, over: Partial<T>, sent: Partial<T>): Partial<T> {
  const stored = { ...base, ...sent };
  const wanted = { ...base, ...over };
  return Object.fromEntries(
    Object.entries(wanted).filter(([key, value]) => !sameValue(value, stored[key as keyof T])),
  ) as Partial<T>;
}

/** Holds the edits of a form, as differences from its stored record. */
export function usePatchForm<T extends object>(base: T | null) {
  const [over, setOver] = useState<Partial<T>>({});
  /** Each field's stored value when the person began to edit it. `base` may have changed since. */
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
    /** To be called with the sent fields as soon as they are stored, before `base` changes. */
    stored: (sent: Partial<T>) => {
      if (!base) return;
      setKnown({});
      setOver((now) => afterSave(base, now, sent));
    },
    /** Returns the edited fields that others have changed in the meantime. Reports each change only once. */
    conflictsWith: (newest: T): (keyof T)[] => {
      setKnown(newest);
      return conflictingKeys({ ...base, ...known } as T, patch, newest);
    },
  };
}
