import { list, type Reader } from '@/lib/readers/reader';
import { ApiError, UNREADABLE } from './api-error';

/** Reading answers whose members may be missing, also when the service answered with nothing. */

export function member<T>(answer: unknown, name: string): T {
  return (answer as Record<string, T> | null | undefined)?.[name] as T;
}

/** Reads the one record that an answer wraps. */
export const within =
  <T>(name: string, read: Reader<T>): Reader<T> =>
  (answer) =>
    read(member(answer, name));

/** Without a reader the entries pass as they are. */
export function listOf<T>(answer: unknown, name: string, read: Reader<T> = (entry) => entry as T): T[] {
  return list(read)(member(answer, name));
}

/** As `listOf`, for what a view lists: where nothing can be read it must not say that there is nothing. */
export function shownListOf<T>(answer: unknown, name: string, read: Reader<T>): T[] {
  const records = listOf(answer, name, read);
  const all = member<unknown>(answer, name);
  if (records.length === 0 && Array.isArray(all) && all.length > 0) {
    throw new ApiError(UNREADABLE, 'unreadable answer');
  }
  return records;
}

/** The record without the members that have no value. */
export function given<T extends object>(record: T): Partial<T> {
  return Object.fromEntries(Object.entries(record).filter(([, value]) => value)) as Partial<T>;
}
