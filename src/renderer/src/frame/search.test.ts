/*
 * Checks the functions that match, shorten, highlight and group search results and that step
 * through the tabs, without rendering anything.
 */
import { expect, test } from 'vitest';
import { groupSearchResults, nextSearchScope, type SearchResult } from './search-groups';
import { matchesAllWords, snippetAround, splitHighlights } from './search-text';

test('all words must occur, in any order and any field', () => {
  expect(matchesAllWords('Lampe neu', 'Die neue Serie', null, 'lampen')).toBe(true);
  expect(matchesAllWords('lampe alt', 'Die neue Serie', 'lampen')).toBe(false);
  expect(matchesAllWords('  ', 'Die neue Serie')).toBe(false);
});

test('a snippet starts shortly before a match that is far into the text', () => {
  // The match is at position 150, beyond the limit of 120 - 40 = 80. The start 150 - 32 = 118
  // moves past the space at 119 to 120, and the end at 240 exceeds the text, so no ellipsis
  // follows.
  const text = `${'wort '.repeat(30)}TREFFER ${'ende '.repeat(10)}`.slice(0, 200);
  const excerpt = snippetAround(text, 'treffer');
  expect(excerpt.startsWith('…wort wort')).toBe(true);
  expect(excerpt).toContain('TREFFER');
  expect(excerpt.endsWith('…')).toBe(false);
  expect(snippetAround(text, 'fehlt', 20)).toBe('wort wort wort wort…');
});

test('overlapping matches are highlighted as one', () => {
  // `lat` covers positions 0 to 2 and `aterne` 1 to 6, which together make one run.
  expect(splitHighlights('Laterne an', 'lat aterne')).toEqual([
    { s: 'Laterne', hit: true },
    { s: ' an', hit: false },
  ]);
});

test('a group shows three results among all groups, and sixty on its own tab', () => {
  const messages = Array.from({ length: 75 }, (_, i) => ({ id: `${i}` }) as SearchResult);
  const shown = (scope: 'all' | 'messages') =>
    groupSearchResults({ messages }, scope, 'x').map(({ total, more, ...section }) => [
      total,
      section.shown.length,
      more,
    ]);
  // On its own tab, `more` is 0 although 15 results stay hidden.
  expect([shown('all'), shown('messages')]).toEqual([[[75, 3, 72]], [[75, 60, 0]]]);
});

test('after the last search tab comes the first, and before the first the last', () => {
  expect([nextSearchScope('settings', 1), nextSearchScope('all', -1), nextSearchScope('jump', 1)]).toEqual([
    'all',
    'settings',
    'all',
  ]);
});
