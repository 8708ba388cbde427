import { normalizeWord, speechWords } from './heard-words';
import { speechText, splitSentences } from './speech-text';

const EARLY_LIMIT = 600;
const ENDED = /[.!?…]["»“)\]]*$/;

/**
 * Returns the part of an unfinished answer that can already be read aloud, or null. `settled` is true if no more text
 * has arrived for a while.
 */
export function earlySentence(streamed: string, toolStarted: boolean, settled = false): string | null {
  const text = speechText(streamed, EARLY_LIMIT);
  if (!text) return null;
  if (toolStarted) return text;
  const [first, second] = splitSentences(text);
  if (first && second) return first;
  return settled && ENDED.test(text) ? text : null;
}

/** Returns the rest of an answer whose beginning was already read aloud, possibly in slightly different words. */
export function stripSpokenPrefix(text: string, spoken: string): string {
  const said = speechWords(spoken);
  if (said.length === 0) return text;
  const words = text.split(/\s+/).filter(Boolean);
  let at = 0;
  let differ = 0;
  for (const word of said) {
    while (at < words.length && !normalizeWord(words[at]!)) at += 1;
    if (at === words.length) return text;
    if (normalizeWord(words[at]!) !== word) differ += 1;
    at += 1;
  }
  return differ > Math.floor(said.length / 8) ? text : words.slice(at).join(' ');
}
