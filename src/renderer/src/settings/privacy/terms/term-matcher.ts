import { normalizeTerm } from 'bolm-ui/privacy/excluded-terms';
import { escapePattern } from 'bolm-ui/privacy/split-terms';

/** Shorter terms must match the whole value, because they occur as words in too many others. */
const WHOLE_WORD_MIN_LENGTH = 3;

/** Returns a function that tells whether a value is one of the terms or contains one as whole words. */
export function termMatcher(terms: readonly string[]): (value: string) => boolean {
  const known = new Set(terms.map(normalizeTerm).filter(Boolean));
  const words = [...known]
    .filter((term) => term.length >= WHOLE_WORD_MIN_LENGTH)
    .sort((a, b) => b.length - a.length)
    .map(escapePattern);
  const within =
    words.length > 0
      ? new RegExp(`(?<![\\p{L}\\p{N}_])(?:${words.join('|')})(?![\\p{L}\\p{N}_])`, 'u')
      : null;
  return (value) => {
    const text = normalizeTerm(value);
    return text !== '' && (known.has(text) || within?.test(text) === true);
  };
}
