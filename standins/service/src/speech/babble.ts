import { RATE, wav } from './wav';

const WORD_S = 0.4;
/** The rest of a word is the gap to the next. */
export const VOICED_S = 0.3;
const PAUSE_S = 0.5;

/** Something like a voice that says the text: a murmur for each word, and a pause after each sentence. */
export function babble(text: string, hertz: number): Uint8Array {
  const words = text.split(/\s+/).filter(Boolean);
  const ends = words.filter((word) => /[.!?…]$/.test(word)).length;
  const samples = new Int16Array(RATE * (words.length * WORD_S + ends * PAUSE_S));
  let at = 0;
  for (const word of words) {
    samples.set(voiced(hertz * (1 + (word.length % 5) / 20)), at);
    at += RATE * (WORD_S + (/[.!?…]$/.test(word) ? PAUSE_S : 0));
  }
  return wav(samples);
}

/** Overtones that swell and fade, as vowels do: a plain tone would be taken for noise and filtered out. */
const voiced = (hertz: number): Int16Array =>
  Int16Array.from({ length: RATE * VOICED_S }, (_, n) => {
    const seconds = n / RATE;
    const swell = Math.sin((Math.PI * seconds) / VOICED_S) ** 0.5;
    const pitch = hertz * (1 + 0.04 * Math.sin(2 * Math.PI * 5 * seconds));
    let sum = 0;
    for (let k = 1; k <= 12; k += 1) sum += Math.sin(2 * Math.PI * pitch * k * seconds) / k;
    return 9000 * swell * sum;
  });
