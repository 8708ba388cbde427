/** Joins the recognised pieces of speech in the order of their numbers. */
export const joinSegments = (segments: ReadonlyMap<number, string>): string =>
  [...segments]
    .sort(([a], [b]) => a - b)
    .map(([, piece]) => piece)
    .join(' ')
    .replace(/\s+/g, ' ')
    .trim();

/** Returns the language for speech recognition, by the language of the computer. */
export function speechLocale(appLocale: string): 'de-DE' | 'en-GB' | 'en-US' {
  const locale = appLocale.toLowerCase();
  if (!locale.startsWith('en')) return 'de-DE';
  return locale.includes('gb') ? 'en-GB' : 'en-US';
}
