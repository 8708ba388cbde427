const EMAIL_PATTERN = /^[^\s@,;]+@[^\s@,;]+\.[^\s@,;]+$/;
export const SEPARATOR = /[\s,;]/;

const pieces = (text: string): string[] =>
  text
    .split(/[\s,;]+/)
    .filter(Boolean)
    .map((piece) => piece.toLowerCase());

/** Adds the addresses in a text, each only once. If one is invalid, it is returned and nothing is added. */
export function takeAddresses(known: readonly string[], text: string): { list: string[]; invalid?: string } {
  const found = pieces(text);
  const invalid = found.find((piece) => !EMAIL_PATTERN.test(piece));
  if (invalid !== undefined) return { list: [...known], invalid };
  return { list: [...new Set([...known, ...found])] };
}

/** Returns all addresses that would be invited now, including one that is still being typed. */
export const addressesToSend = (known: readonly string[], typed: string): string[] => [
  ...new Set([...known, ...pieces(typed).filter((piece) => EMAIL_PATTERN.test(piece))]),
];
