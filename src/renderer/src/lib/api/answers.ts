/** Reading answers whose members may be missing, also when the service answered with nothing. */

export function member<T>(answer: unknown, name: string): T {
  return (answer as Record<string, T> | null | undefined)?.[name] as T;
}

export function listOf<T>(answer: unknown, name: string): T[] {
  const value = member<unknown>(answer, name);
  return Array.isArray(value) ? value : [];
}

/** The record without the members that have no value. */
export function given<T extends object>(record: T): Partial<T> {
  return Object.fromEntries(Object.entries(record).filter(([, value]) => value)) as Partial<T>;
}
