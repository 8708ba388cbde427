/** Product names that begin with a lower-case letter, such as "n8n" and "iCloud". */
const small = new Set<string>();

/** Registers those names of modules and servers that begin with a lower-case letter. */
export function registerNames(names: readonly (string | null | undefined)[]): void {
  for (const name of names) if (name && /^\p{Ll}/u.test(name)) small.add(name);
}

/** Returns whether a text begins with a registered name as a whole word. */
export const startsWithSmallName = (text: string): boolean =>
  [...small].some((name) => text.startsWith(name) && !/^[\p{L}\p{N}]/u.test(text.slice(name.length)));
