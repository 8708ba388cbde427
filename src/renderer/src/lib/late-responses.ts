/**
 * Returns a freshly loaded list, but keeps every change that was made since the request was sent: the response may be
 * older than the live events that arrived before it.
 */
export function withChangesSince<T extends object>(
  answer: T[],
  before: readonly T[],
  now: readonly T[],
  idOf: (record: T) => string,
): T[] {
  if (before === now) return answer;
  const old = new Map(before.map((record) => [idOf(record), record]));
  const current = new Map(now.map((record) => [idOf(record), record]));
  const answered = new Set(answer.map(idOf));
  const added = now.filter((record) => !old.has(idOf(record)) && !answered.has(idOf(record)));
  const kept = answer.flatMap((record) => {
    const was = old.get(idOf(record));
    const is = current.get(idOf(record));
    if (!is) return was ? [] : [record];
    return is === was ? [record] : [{ ...record, ...changedFields(was, is) }];
  });
  return [...kept, ...added];
}

const changedFields = <T extends object>(was: T | undefined, is: T): Partial<T> =>
  Object.fromEntries(
    Object.entries(is).filter(([field, value]) => !was || !Object.is(value, was[field as keyof T])),
  ) as Partial<T>;
