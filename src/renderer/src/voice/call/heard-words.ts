/** Distinguishes the person's words from an agent's words that the microphone has heard. */

export const normalizeWord = (word: string): string => word.toLowerCase().replace(/[^\p{L}\p{N}]/gu, '');

export const speechWords = (text: string): string[] => text.split(/\s+/).map(normalizeWord).filter(Boolean);

function newWords(heard: string, reference: string): string[] {
  const known = new Set(speechWords(reference));
  return speechWords(heard).filter((word) => !known.has(word));
}

/** Returns the heard words up to the last one that an agent has spoken. */
export function untilLastSpokenWord(heard: string, spoken: string): string {
  const known = new Set(speechWords(spoken));
  const words = heard.split(/\s+/).filter(Boolean);
  return words.slice(0, words.findLastIndex((word) => known.has(normalizeWord(word))) + 1).join(' ');
}

/** Returns the words of a growing transcript that follow the part that was already processed. */
export function newWordsTail(current: string, consumed: string): string {
  const count = consumed.split(/\s+/).filter(Boolean).length;
  return current.split(/\s+/).filter(Boolean).slice(count).join(' ');
}

export const joinWords = (...parts: string[]): string => parts.filter(Boolean).join(' ');

export const isBargeIn = (heard: string, spoken: string): boolean => newWords(heard, spoken).length >= 2;

export function isEcho(heard: string, spoken: string): boolean {
  return newWords(heard, spoken).length <= Math.floor(speechWords(heard).length / 4);
}
