import { expect, test } from 'vitest';
import { SpokenText } from './spoken-text';

test('after typing, a transcript goes on with its new words', () => {
  const text = new SpokenText();
  expect(text.grow('Guten Tag')).toBe('Guten Tag');
  text.rebase();
  expect(text.grow('Guten Tag,')).toBe('');
  expect(text.grow('Guten Tag, Frau Berg')).toBe('Frau Berg');
  text.rebase();
  expect(text.grow('Guten Tag, Frau Berg. Danke')).toBe('Danke');
});

test('a piece that was overtaken is not lost when the person has typed', () => {
  const text = new SpokenText();
  expect(text.put(1, 'zwei')).toBe('zwei');
  text.rebase();
  expect(text.put(0, 'eins')).toBe('eins');
  expect(text.put(2, 'drei')).toBe('eins drei');
});
