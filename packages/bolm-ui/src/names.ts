/** Names that begin with a small letter, as their makers write them: "n8n", "iCloud". */
const small = new Set<string>();

/** Takes the names of modules and servers; some may be missing. */
export function registerNames(names: readonly (string | null | undefined)[]): void {
  for (const name of names) if (name && /^\p{Ll}/u.test(name)) small.add(name);
}

/** Whether a text begins with such a name, whole. */
export const startsWithSmallName = (text: string): boolean =>
  [...small].some((name) => text.startsWith(name) && !/^[\p{L}\p{N}]/u.test(text.slice(name.length)));
