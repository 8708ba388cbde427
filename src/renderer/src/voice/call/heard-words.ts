/** Tells the person's words from those that the microphone hears of the application itself. */

export const normalizeWord = (word: string): string => word.toLowerCase().replace(/[^\p{L}\p{N}]/gu, '');

export const speechWords = (text: string): string[] => text.split(/\s+/).map(normalizeWord).filter(Boolean);

function newWords(heard: string, reference: string): string[] {
  const known = new Set(speechWords(reference));
  return speechWords(heard).filter((word) => !known.has(word));
}

/** What was heard, up to the last word that the application has said itself. */
export function untilLastOf(heard: string, spoken: string): string {
  const known = new Set(speechWords(spoken));
  const words = heard.split(/\s+/).filter(Boolean);
  return words.slice(0, words.findLastIndex((word) => known.has(normalizeWord(word))) + 1).join(' ');
}

/** What was said since a growing transcript was last dealt with. */
export function newWordsTail(current: string, consumed: string): string {
  const count = consumed.split(/\s+/).filter(Boolean).length;
  return current.split(/\s+/).filter(Boolean).slice(count).join(' ');
}

export const joinWords = (...parts: string[]): string => parts.filter(Boolean).join(' ');

export const isBargeIn = (heard: string, spoken: string): boolean => newWords(heard, spoken).length >= 2;

export function isEcho(heard: string, spoken: string): boolean {
  return newWords(heard, spoken).length <= Math.floor(speechWords(heard).length / 4);
}
