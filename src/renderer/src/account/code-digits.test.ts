/*
 * Checks how entering, pasting and erasing text turn one state of the code boxes into the next,
 * and which box then gets the focus.
 */
import { expect, test } from 'vitest';
import { changeBox, eraseBefore, pasteCode } from './code-digits';

/**
 * Lets the cases write the boxes as a string with a dot for an empty one: '1.3' stands for '1', ''
 * and '3'.
 */
const boxes = (code: string) => [...code].map((digit) => (digit === '.' ? '' : digit));

// The expected focus is the start box plus the number of typed digits, so it may lie past the last
// box, as 4 + 3 = 7 does here. `CodeDigitsInput` limits it when it moves the focus.
test.each([
  ['a typed digit fills its box', '......', 0, '4', '4.....', 1],
  ['a code that the system fills into the first box fills all of them', '......', 0, '123456', '123456', 6],
  ['a digit typed after the old one replaces it', '12.3..', 3, '37', '12.7..', 4],
  ['the same digit again moves on to the next box', '12.3..', 3, '33', '12.3..', 4],
  ['digits beyond the last box are dropped', '....1.', 4, '987', '....98', 7],
  ['an emptied box keeps the focus', '123456', 2, '', '12.456', undefined],
  ['a letter is ignored', '......', 1, 'a', '......', undefined],
])('%s', (_, before, box, text, after, focus) => {
  const change = changeBox(boxes(before), box, text);
  expect(change.digits).toEqual(boxes(after));
  expect(change.focus).toBe(focus);
});

test('a pasted code starts in the first box, and other characters in it are ignored', () => {
  expect(pasteCode('12 34-56 78')).toEqual({ digits: boxes('123456'), focus: 6 });
  expect(pasteCode('12')).toEqual({ digits: boxes('12....'), focus: 2 });
  expect(pasteCode('abc')).toBeNull();
});

test('Backspace in an empty box deletes the digit before it', () => {
  expect(eraseBefore(boxes('12....'), 2)).toEqual({ digits: boxes('1.....'), focus: 1 });
  expect(eraseBefore(boxes('12....'), 1)).toBeNull();
  expect(eraseBefore(boxes('......'), 0)).toBeNull();
});
