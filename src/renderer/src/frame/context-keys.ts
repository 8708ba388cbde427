import type { Org } from '@/lib/records/people';

const DIGITS = 9;

/** Returns the contexts that have a digit as shortcut: the organisations, then the personal one with the id null. */
export const contextDigits = (orgs: readonly Pick<Org, 'id'>[]): { id: string | null; digit: number }[] =>
  [...orgs.map((org) => org.id), null].slice(0, DIGITS).map((id, i) => ({ id, digit: i + 1 }));

export const contextForDigit = (orgs: readonly Pick<Org, 'id'>[], digit: number): string | null | undefined =>
  contextDigits(orgs).find((entry) => entry.digit === digit)?.id;

type KeyPress = Pick<KeyboardEvent, 'key' | 'code' | 'metaKey' | 'ctrlKey' | 'altKey' | 'shiftKey'>;

export function contextDigitFromKey(event: KeyPress, mac: boolean): number | undefined {
  const { key, code, metaKey, ctrlKey, altKey, shiftKey } = event;
  if (altKey || shiftKey || metaKey !== mac || ctrlKey === mac) return undefined;
  // The key's position is checked first, because some layouts need Shift to type a digit.
  const digit = /^Digit([1-9])$/.exec(code)?.[1] ?? /^[1-9]$/.exec(key)?.[0];
  return digit ? Number(digit) : undefined;
}

export function isSwitcherShortcut(event: KeyPress, mac: boolean): boolean {
  const { key, code, metaKey, ctrlKey, altKey, shiftKey } = event;
  if (shiftKey || !ctrlKey || metaKey !== mac || altKey === mac) return false;
  return code === 'KeyO' || key.toLowerCase() === 'o';
}
