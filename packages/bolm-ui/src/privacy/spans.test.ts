/*
 * Checks how marks are placed in a text, kept through edits, and left out of a quoted sentence.
 * Several cases share one text with three marks. Two of them have the same value, so a search that
 * starts from the beginning each time would fail.
 */
import { expect, it } from 'vitest';
import { cleanTerm, rebaseSpans, sentenceAround, spansFromParts } from './spans';

const TEXT = 'Ask Anna Berg. Anna Berg knows Jo.';
const SPANS = spansFromParts(TEXT, [
  { text: 'Ask ' },
  { text: '[P1]', original: 'Anna Berg', type: 'person' },
  { text: '. ' },
  { text: '[P1]', original: 'Anna Berg', type: 'person' },
  { text: ' knows ' },
  { text: '[P2]', original: 'Jo', type: 'person' },
  { text: '.' },
]);
/**
 * Reads the marked words back from the text, so that a wrong offset shows up as wrong words.
 */
const marked = (text: string, spans: typeof SPANS) => spans.map(({ start, end }) => text.slice(start, end));

it('finds the positions of the replaced parts in the text', () => {
  // The search for the second name starts at 15, after the parts before it. From 0, it would find
  // 4 again.
  expect(SPANS.map(({ start }) => start)).toEqual([4, 15, 31]);
  expect(marked(TEXT, SPANS)).toEqual(['Anna Berg', 'Anna Berg', 'Jo']);
});

it.each([
  ['Please ask Anna Berg. Anna Berg knows Jo.', ['Anna Berg', 'Anna Berg', 'Jo']],
  ['Ask Anna Berg. Anne Berg knows Jo.', ['Anna Berg', 'Jo']],
  ['Ask Anna Berg.', ['Anna Berg']],
  ['', []],
])('keeps the marks outside the changed part after an edit to %j', (after, left) => {
  // In the second case only index 18 differs, which lies within the second mark (15 to 24), so
  // just that one goes.
  expect(marked(after, rebaseSpans(TEXT, after, SPANS))).toEqual(left);
});

it('quotes the sentence around a value without the other personal values', () => {
  expect(sentenceAround(TEXT, { start: 31, end: 33 }, SPANS)).toBe('… knows Jo.');
  expect(cleanTerm(' „Nordlicht  GmbH“, ')).toBe('Nordlicht GmbH');
});

it.each([
  [
    'Hallo! Schreib an info@shop.example, wenn Anna fehlt. Danke.',
    'Schreib an info@shop.example, wenn Anna fehlt.',
  ],
  [
    'Ruf Anna an, sie hat Version 2.5 (shop.example/?v=2). Danke.',
    'Ruf Anna an, sie hat Version 2.5 (shop.example/?v=2).',
  ],
  ['„Kommt sie?“ Ja.\nIch frage x.Anna@shop.example', 'Ich frage x.Anna@shop.example'],
])('ends a sentence only after its last word: %s', (text, sentence) => {
  const start = text.indexOf('Anna');
  expect(sentenceAround(text, { start, end: start + 4 })).toBe(sentence);
});

it('finds the sentence after a very long line without delay', () => {
  // Measures CPU time, so that waiting for other processes doesn't count.
  const start = process.cpuUsage();
  const text = `${'a'.repeat(60_000)}\nJo ist da.`;
  expect(sentenceAround(text, { start: 60_001, end: 60_003 })).toBe('Jo ist da.');
  expect(process.cpuUsage(start).user / 1000).toBeLessThan(500);
});
