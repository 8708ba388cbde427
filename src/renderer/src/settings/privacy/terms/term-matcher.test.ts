/*
 * Runs `termMatcher` over a table of single terms, each with values it has to find and values it
 * has to leave alone.
 */
import { expect, test } from 'vitest';
import { termMatcher } from './term-matcher';

test.each([
  ['kranich', ['Kranich', 'Projekt Kranich', 'bei kranich.'], ['Kranichweg', 'Änkranich', 'kranich_2', '']],
  ['Kranich Logistik', ['kranich   logistik', 'bei Kranich Logistik'], ['Kranich Logistiker']],
  ['ab', ['AB'], ['ab hier']],
  ['C++ (neu)', ['Kurs C++ (neu)'], ['C++']],
  ['  ', [], ['', 'Kranich']],
])('finds %j only as a whole word', (term, inside, outside) => {
  const matches = termMatcher([term]);
  // Collects the values that were missed, so a failure names them instead of just reporting false.
  expect(inside.filter((value) => !matches(value))).toEqual([]);
  expect(outside.filter(matches)).toEqual([]);
});
