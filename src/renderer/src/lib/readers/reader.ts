import { shownFileName } from '@shared/attachment-rules';
import { isRecord, isText, textOf, textOrNumber } from 'bolm-ui/fields';

/**
 * Makes what the service sent fit for the page. The service has many versions and many authors: an odd value costs
 * itself, not the record, and an odd record costs itself, not the list. `undefined` says that nothing can be used.
 * What is right already comes back as it is, not as a copy.
 */
export type Reader<T> = (value: unknown) => T | undefined;

interface RecordReader<T> extends Reader<T> {
  /** For events that tell only what changed: fields that are absent stay absent. */
  partial: Reader<T>;
}

/** Names one record: what misses its own id is dropped. */
export const id: Reader<string> = (value) => textOrNumber(value) || undefined;

export const text = textOf;

/** Of a file. Writing-direction marks in it would hide what kind of file it is. */
export const fileName: Reader<string> = (value) => shownFileName(text(value) ?? '');

const TIME = /^\d{4}-\d\d-\d\d/;

/** Times are compared as text, and a page of a list begins where the one before it ended. */
export const time = (value: unknown): string => (isText(value) && TIME.test(value) ? value : '');

export const number = (value: unknown): number => (Number.isFinite(value) ? (value as number) : 0);

export const flag = (value: unknown): boolean => value === true;

interface Types {
  number: number;
  boolean: boolean;
}

/** For values in whose place nothing else may stand: a wrong one counts as absent. */
export const exactly =
  <Name extends keyof Types>(type: Name): Reader<Types[Name]> =>
  (value) =>
    typeof value === type ? (value as Types[Name]) : undefined;

/** Passed on as it came, to whoever reads it. */
export const anything = (value: unknown): unknown => value ?? null;

/** The first stands for whatever this page doesn't know. */
export const oneOf =
  <T extends string>(usual: T, ...others: T[]) =>
  (value: unknown): T =>
    others.includes(value as T) ? (value as T) : usual;

export const orNull =
  <T>(read: Reader<T>) =>
  (value: unknown): T | null =>
    value === null ? null : (read(value) ?? null);

/** For a record that others can't do without. */
export const or =
  <T>(read: Reader<T>, usual: T) =>
  (value: unknown): T =>
    read(value) ?? usual;

/** Only the entries that can be read; empty for what is no list. */
export const list =
  <T>(read: Reader<T>) =>
  (value: unknown): T[] => {
    if (!Array.isArray(value)) return [];
    const entries = value.map((entry) => read(entry));
    if (entries.every((entry, index) => entry === value[index] && entry !== undefined)) return value;
    return entries.filter((entry) => entry !== undefined);
  };

/** The members that a record declares by name. */
type Named<T> = { [K in keyof T as string extends K ? never : K]: T[K] };
type OptionalName<T> = { [K in keyof T]-?: object extends Pick<T, K> ? K : never }[keyof T];

/** Fields that a whole record always has: absent ones are filled in. */
type Needed<T> = { [K in Exclude<keyof T, OptionalName<T>>]: Reader<T[K]> };
/** Fields that may be absent, and then stay so. */
type Optional<T> = { [K in OptionalName<T>]: Reader<Exclude<T[K], undefined>> };

/** Fields that are not named here pass as they are. */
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
      // Null says that there is none. Laid over an older record, this takes away what that one has.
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
