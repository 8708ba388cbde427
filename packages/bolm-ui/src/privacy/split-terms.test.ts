import { expect, it } from 'vitest';
import { splitTerms } from './split-terms';

const terms = ['Anna', 'Anna Berg', '+49 (0)30'].map((original) => ({ original }));
const read = (text: string, blocked?: string[]) =>
  splitTerms(text, terms, blocked).map((piece) =>
    typeof piece === 'string' ? piece : [piece.term.original],
  );

it.each([
  ['Hi Anna Berg, Anna here.', undefined, ['Hi ', ['Anna Berg'], ', ', ['Anna'], ' here.']],
  ['Anna Bergmann', undefined, [['Anna'], ' Bergmann']],
  ['Annahme, Johanna', undefined, ['Annahme, Johanna']],
  ['call +49 (0)30', undefined, ['call ', ['+49 (0)30']]],
  ['Anna Berg', ['anna berg'], [['Anna'], ' Berg']],
  ['', undefined, []],
])('splits %j', (text, blocked, pieces) => {
  expect(read(text, blocked)).toEqual(pieces);
});
