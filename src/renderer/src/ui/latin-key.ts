type Press = Pick<KeyboardEvent, 'key' | 'code'>;

const SIGNS: Record<string, string> = { Comma: ',', BracketLeft: '[', BracketRight: ']' };

/** Returns the key to compare with a shortcut. On a Russian keyboard, this is the key's letter on a Latin one. */
export function latinKey({ key, code }: Press): string {
  const foreign = [...key].length === 1 && /[^\p{Script=Latin}\p{Script=Common}]/u.test(key);
  const place = foreign ? (SIGNS[code] ?? /^Key([A-Z])$/.exec(code)?.[1]) : undefined;
  return (place ?? key).toLowerCase();
}
