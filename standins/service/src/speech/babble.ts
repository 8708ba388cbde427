import { RATE, wav } from './wav';

const WORD_S = 0.4;
/** The audible part of a word, in seconds. The rest of `WORD_S` is the gap before the next word. */
export const VOICED_S = 0.3;
const PAUSE_S = 0.5;

/** Creates a sound like speech: a murmur for each word, and a pause for each dash and after each sentence. */
export function babble(text: string, hertz: number): Uint8Array {
  const silence = new Int16Array(RATE * PAUSE_S);
  const parts = text.split(/\s+/).flatMap((word) => {
    if (!word) return [];
    if (word === '–') return [silence];
    const murmur = voiced(hertz * (1 + (word.length % 5) / 20));
    return /[.!?…]$/.test(word) ? [murmur, silence] : [murmur];
  });
  const samples = new Int16Array(parts.reduce((sum, { length }) => sum + length, 0));
  let at = 0;
  for (const part of parts) {
    samples.set(part, at);
    at += part.length;
  }
  return wav(samples);
}

/** Creates a tone with overtones that swell and fade, like a vowel. A plain tone would be filtered out as noise. */
const voiced = (hertz: number): Int16Array =>
  Int16Array.from({ length: RATE * WORD_S }, (_, n) => {
    const seconds = n / RATE;
    if (seconds > VOICED_S) return 0;
    const swell = Math.sin((Math.PI * seconds) / VOICED_S) ** 0.5;
    const pitch = hertz * (1 + 0.04 * Math.sin(2 * Math.PI * 5 * seconds));
    let sum = 0;
    for (let k = 1; k <= 12; k += 1) sum += Math.sin(2 * Math.PI * pitch * k * seconds) / k;
    return 9000 * swell * sum;
  });
