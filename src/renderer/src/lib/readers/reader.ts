import { shownFileName } from '@shared/attachment-rules';
import { isRecord, isText, textOf, textOrNumber } from 'bolm-ui/fields';

/**
 * Checks a value from the service. An invalid value is replaced or dropped without affecting the rest of its record,
 * and an invalid record without affecting the rest of its list. Returns `undefined` if the value can't be used, and the
 * same object rather than a copy if it is valid.
 */
export type Reader<T> = (value: unknown) => T | undefined;

interface RecordReader<T> extends Reader<T> {
  /** For events that contain only changed fields. Missing fields stay missing. */
  partial: Reader<T>;
}

/** The id of a record. A record without its own id is dropped. */
export const id: Reader<string> = (value) => textOrNumber(value) || undefined;

export const text = textOf;

/** A file name, without the text direction marks that could hide its real extension. */
export const fileName: Reader<string> = (value) => shownFileName(text(value) ?? '');

const TIME = /^\d{4}-\d\d-\d\d/;

/** Returns an ISO time or an empty text, never anything else: times are compared as text and used to request pages. */
export const time = (value: unknown): string => (isText(value) && TIME.test(value) ? value : '');

export const number = (value: unknown): number => (Number.isFinite(value) ? (value as number) : 0);

export const flag = (value: unknown): boolean => value === true;

interface Types {
  number: number;
  boolean: boolean;
}

/** For values that have no sensible default. A value of another type counts as missing. */
export const exactly =
  <Name extends keyof Types>(type: Name): Reader<Types[Name]> =>
  (value) =>
    typeof value === type ? (value as Types[Name]) : undefined;

/** Passes any value on unchanged. The code that uses it has to check it. */
export const anything = (value: unknown): unknown => value ?? null;

/** Accepts only the given values. Any other value becomes the first of them. */
export const oneOf =
  <T extends string>(usual: T, ...others: T[]) =>
  (value: unknown): T =>
    others.includes(value as T) ? (value as T) : usual;

export const orNull =
  <T>(read: Reader<T>) =>
  (value: unknown): T | null =>
    value === null ? null : (read(value) ?? null);

/** Replaces an invalid value with `usual`. For readers without a default of their own, such as those of records. */
export const or =
  <T>(read: Reader<T>, usual: T) =>
  (value: unknown): T =>
    read(value) ?? usual;

/** Returns the valid entries, or an empty list if the value isn't a list. */
export const list =
  <T>(read: Reader<T>) =>
  (value: unknown): T[] => {
    if (!Array.isArray(value)) return [];
    const entries = value.map((entry) => read(entry));
    if (entries.every((entry, index) => entry === value[index] && entry !== undefined)) return value;
    return entries.filter((entry) => entry !== undefined);
  };

/** The declared fields of a record, without its index signature. */
type Named<T> = { [K in keyof T as string extends K ? never : K]: T[K] };
type OptionalName<T> = { [K in keyof T]-?: object extends Pick<T, K> ? K : never }[keyof T];

/** The readers of required fields. Missing fields are filled in. */
type Needed<T> = { [K in Exclude<keyof T, OptionalName<T>>]: Reader<T[K]> };
/** The readers of optional fields. Missing fields stay missing. */
type Optional<T> = { [K in OptionalName<T>]: Reader<Exclude<T[K], undefined>> };

/** Returns a reader for records. Fields without a reader of their own are passed on unchanged. */
export function record<T extends object>(
  needed: Needed<Named<T>>,
  optional: Optional<Named<T>>,
): RecordReader<T> {
  const fields = { ...needed, ...optional } as Record<string, Reader<unknown>>;
  const names = Object.keys(fields);
  const readers = Object.values(fields);
  const neededCount = Object.keys(needed).length;

  function read(value: unknown, partial: boolean): T | undefined {
    if (!isRecord(value)) return undefined;
    let result = value;
    for (let index = 0; index < names.length; index++) {
      const name = names[index]!;
      const given = value[name];
      const isNeeded = index < neededCount;
      if (given === undefined && !isNeeded) continue;
      const field = readers[index]!(given);
      if (field === undefined && isNeeded) return undefined;
      if (field === given || (partial && given === undefined)) continue;
      if (result === value) result = { ...value };
      // Null means that there is no value. An `undefined` field clears the old value when records are merged.
      if (given === null && !isNeeded) result[name] = undefined;
      else if (field === undefined) delete result[name];
      else result[name] = field;
    }
    return result as T;
  }

  return Object.assign((value: unknown) => read(value, false), {
    partial: (value: unknown) => read(value, true),
  });
}
