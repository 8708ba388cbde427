type Press = Pick<KeyboardEvent, 'key' | 'code'>;

const SIGNS: Record<string, string> = { Comma: ',', BracketLeft: '[', BracketRight: ']' };

/** What a shortcut goes by: on a Russian or Greek keyboard, the letter that a Latin one has in the key's place. */
export function latinKey({ key, code }: Press): string {
  const foreign = [...key].length === 1 && /[^\p{Script=Latin}\p{Script=Common}]/u.test(key);
  const place = foreign ? (SIGNS[code] ?? /^Key([A-Z])$/.exec(code)?.[1]) : undefined;
  return (place ?? key).toLowerCase();
}
