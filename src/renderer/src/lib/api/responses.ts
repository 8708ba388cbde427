import { list, type Reader } from '@/lib/readers/reader';
import { ApiError, UNREADABLE } from './api-error';

/** Functions to read responses in which fields may be missing, or which may be empty. */

export function member<T>(answer: unknown, name: string): T {
  return (answer as Record<string, T> | null | undefined)?.[name] as T;
}

/** Returns a reader for the record in the given field of a response. */
export const within =
  <T>(name: string, read: Reader<T>): Reader<T> =>
  (answer) =>
    read(member(answer, name));

/** Returns the list in the given field of a response. Without a reader, the entries aren't checked. */
export function listOf<T>(answer: unknown, name: string, read: Reader<T> = (entry) => entry as T): T[] {
  return list(read)(member(answer, name));
}

/** Like `listOf`, but fails if none of the entries can be read. The view would otherwise say that there are none. */
export function shownListOf<T>(answer: unknown, name: string, read: Reader<T>): T[] {
  const records = listOf(answer, name, read);
  const all = member<unknown>(answer, name);
  if (records.length === 0 && Array.isArray(all) && all.length > 0) {
    throw new ApiError(UNREADABLE, 'unreadable answer');
  }
  return records;
}

/** Returns the record without its falsy fields. */
export function withoutEmpty<T extends object>(record: T): Partial<T> {
  return Object.fromEntries(Object.entries(record).filter(([, value]) => value)) as Partial<T>;
}
