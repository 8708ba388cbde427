/*
 * Tests how a text is split into terms and the plain pieces between them.
 */
import { expect, it } from 'vitest';
import { splitTerms } from './split-terms';

/**
 * The shorter name comes first, so "Anna Berg" is found only if the code sorts by length.
 */
const terms = ['Anna', 'Anna Berg', '+49 (0)30'].map((original) => ({ original }));
/**
 * Wraps each found term in an array, to tell it from plain text.
 */
const read = (text: string) =>
  splitTerms(text, terms).map((piece) => (typeof piece === 'string' ? piece : [piece.term.original]));

it.each([
  ['Hi Anna Berg, Anna here.', ['Hi ', ['Anna Berg'], ', ', ['Anna'], ' here.']],
  ['Anna Bergmann', [['Anna'], ' Bergmann']],
  ['Annahme, Johanna', ['Annahme, Johanna']],
  ['call +49 (0)30', ['call ', ['+49 (0)30']]],
  ['', []],
])('finds only whole terms in %j, the longest first', (text, pieces) => {
  expect(read(text)).toEqual(pieces);
});
