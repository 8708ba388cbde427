import type { Org } from '@/lib/records/people';

const DIGITS = 9;

/** The contexts that a digit reaches; null is the personal one, which comes after the organisations. */
export const contextDigits = (orgs: readonly Pick<Org, 'id'>[]): { id: string | null; digit: number }[] =>
  [...orgs.map((org) => org.id), null].slice(0, DIGITS).map((id, i) => ({ id, digit: i + 1 }));

export const contextForDigit = (orgs: readonly Pick<Org, 'id'>[], digit: number): string | null | undefined =>
  contextDigits(orgs).find((entry) => entry.digit === digit)?.id;

type KeyPress = Pick<KeyboardEvent, 'key' | 'code' | 'metaKey' | 'ctrlKey' | 'altKey' | 'shiftKey'>;

export function contextDigitFromKey(event: KeyPress, mac: boolean): number | undefined {
  const { key, code, metaKey, ctrlKey, altKey, shiftKey } = event;
  if (altKey || shiftKey || metaKey !== mac || ctrlKey === mac) return undefined;
  // By position first: on some layouts digits need Shift.
  const digit = /^Digit([1-9])$/.exec(code)?.[1] ?? /^[1-9]$/.exec(key)?.[0];
  return digit ? Number(digit) : undefined;
}

export function isSwitcherShortcut(event: KeyPress, mac: boolean): boolean {
  const { key, code, metaKey, ctrlKey, altKey, shiftKey } = event;
  if (shiftKey || !ctrlKey || metaKey !== mac || altKey === mac) return false;
  return code === 'KeyO' || key.toLowerCase() === 'o';
}
