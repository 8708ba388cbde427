/*
 * Checks where dictated words land in a field and how durations are written. In the rows, one bar
 * marks the caret, and two bars enclose the selection.
 */
import { expect, test } from 'vitest';
import { formatDuration, insertAtSelection } from './dictation-text';

test.each([
  ['|', ' Hallo ', 'Hallo|'],
  ['Hallo|, bis dann', 'du', 'Hallo du|, bis dann'],
  ['Hallo |du|da', 'ihr', 'Hallo ihr| da'],
  ['Hallo |du|', '  ', 'Hallo du|'],
])('a field with %j and the dictated words %j becomes %j', (field, words, result) => {
  const [before = '', selected = '', after = ''] = field.split('|');
  const hasSelection = field.split('|').length === 3;
  const start = before.length;
  const end = hasSelection ? start + selected.length : start;
  // The ends are passed in reverse, so a row with a selection passes only if insertAtSelection
  // puts them in order itself.
  const { text, caret } = insertAtSelection(before + selected + after, { start: end, end: start }, words);
  expect(`${text.slice(0, caret)}|${text.slice(caret)}`).toBe(result);
});

test('a duration is shown in minutes and seconds, and in hours from one hour on', () => {
  expect([5_900, 754_000, 3_723_000].map(formatDuration)).toEqual(['0:05', '12:34', '1:02:03']);
});
