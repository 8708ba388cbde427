/*
 * Checks which words SpokenText returns once the person has typed, the service has ended a
 * transcript, the stream has broken, or pieces arrive out of order.
 */
import { expect, test } from 'vitest';
import { SpokenText } from './spoken-text';

test('after the person has typed, a transcript continues with only its new words', () => {
  const text = new SpokenText();
  expect(text.grow('Guten Tag')).toBe('Guten Tag');
  text.rebase();
  // The added comma is not a new word.
  expect(text.grow('Guten Tag,')).toBe('');
  expect(text.grow('Guten Tag, Frau Berg')).toBe('Frau Berg');
  text.rebase();
  expect(text.grow('Guten Tag, Frau Berg. Danke')).toBe('Danke');
});

test('a new transcript continues the one that the service has ended', () => {
  const text = new SpokenText();
  expect(text.end('Guten Tag.')).toBe('Guten Tag.');
  expect(text.grow('Bis')).toBe('Guten Tag. Bis');
  text.rebase();
  expect(text.end('Bis morgen.')).toBe('morgen.');
  text.startAgain();
  // Piece 0 replaces the "morgen." that startAgain put in its place. The words already shown are
  // recognised despite the different punctuation and case.
  expect(text.put(0, 'Guten Tag, bis morgen. Danke')).toBe('morgen. Danke');

  const number = new SpokenText();
  number.end('vier neun');
  // The repeated "neun" stays, because a new transcript is appended to the ended one without
  // looking for an overlap.
  expect(number.grow(' neun zwei')).toBe('vier neun neun zwei');
});

test('a piece that arrives out of order is not lost when the person has typed', () => {
  const text = new SpokenText();
  expect(text.put(1, 'zwei')).toBe('zwei');
  text.rebase();
  // `rebase` emptied "zwei" but kept its position. No transcript was shown, so piece 0 passes
  // whole.
  expect(text.put(0, 'eins')).toBe('eins');
  expect(text.put(2, 'drei')).toBe('eins drei');
});

test('after a disconnect, pieces replace the transcript, or continue it if the person has typed', () => {
  const text = new SpokenText();
  text.grow('Guten Tag');
  text.startAgain();
  expect(text.put(1, 'Bis morgen')).toBe('Guten Tag Bis morgen');
  expect(text.put(0, 'Guten Tag, Frau Berg.')).toBe('Guten Tag, Frau Berg. Bis morgen');

  const late = new SpokenText();
  late.grow('Guten Tag');
  late.startAgain();
  late.rebase();
  expect(late.put(0, 'Guten Tag, Frau Berg.')).toBe('Frau Berg.');
});
