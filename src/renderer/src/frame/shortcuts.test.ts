/*
 * Checks which key presses move in the history, switch or open contexts, and which Latin letter a
 * key stands for, on the Mac and on other systems. The cases are short texts that `press` turns
 * into plain objects with the fields of a keyboard event, so no browser is needed.
 */
import { expect, test } from 'vitest';
import { latinKey } from '@/ui/latin-key';
import { contextDigitFromKey, contextForDigit, isSwitcherShortcut } from './context-keys';
import { navKeyDirection } from './nav-keys';

const NONE = { metaKey: false, ctrlKey: false, altKey: false, shiftKey: false };
const MARKS = { '⌘': 'metaKey', '⌃': 'ctrlKey', '⌥': 'altKey', '⇧': 'shiftKey' } as const;

/** Parses a key press such as `⌘ [ BracketLeft`: modifiers, key value and key position. */
function press(text: string) {
  // Missing parts become empty strings: `⌥ ArrowLeft` has an empty `code`. The modifiers must come
  // first, or the key would be read as modifiers.
  const [marks = '', key = '', code = ''] = text.split(' ');
  const held = [...marks].flatMap((mark) =>
    mark in MARKS ? [[MARKS[mark as keyof typeof MARKS], true]] : [],
  );
  return { ...NONE, ...Object.fromEntries(held), key, code };
}

// The result is -1 for back, 1 for forward and null for no move. On the Mac, `⌘ ArrowLeft` moves
// the cursor in a text, so it goes back only if the field is empty.
test.each([
  // On a German Mac keyboard, the bracket needs Alt, and its usual position has a letter.
  ['⌘⌥ [ Digit5', 'mac', 'text', -1],
  ['⌘ Dead BracketRight', 'mac', 'text', 1],
  ['⌘ ü BracketLeft', 'mac', 'none', null],
  ['⌘ х BracketLeft', 'mac', 'none', -1],
  ['⌘ ArrowLeft', 'mac', 'text', null],
  ['⌘ ArrowLeft', 'mac', 'empty', -1],
  ['⌘⇧ ] BracketRight', 'mac', 'none', null],
  ['⌥ ArrowLeft', 'mac', 'none', null],
  ['⌥ ArrowLeft', 'other', 'text', -1],
  ['⌃ [ BracketLeft', 'other', 'text', -1],
  // Alt Gr is reported as Control with Alt. The person is typing a bracket.
  ['⌃⌥ [ Digit8', 'other', 'text', null],
  ['⌃⌥ ArrowLeft', 'other', 'none', null],
  ['⌘ [ BracketLeft', 'other', 'none', null],
  ['⌃ BrowserBack', 'other', 'text', -1],
] as const)('%s (%s, focus on %s) moves by %s in the history', (keys, system, focus, direction) => {
  expect(navKeyDirection(press(keys), system === 'mac', focus)).toBe(direction);
});

// The position counts as well as the character, so `é` on the key `Digit2` is 2. Additional
// modifiers and the digit 0 are rejected.
test.each([
  ['⌘ 2 Digit2', 'mac', 2],
  ['⌘ é Digit2', 'mac', 2],
  ['⌃ 2 Digit2', 'mac', undefined],
  ['⌘⌥ 2 Digit2', 'mac', undefined],
  ['⌃ 2 Numpad2', 'other', 2],
  ['⌃⇧ 2 Digit2', 'other', undefined],
  ['⌃ 0 Digit0', 'other', undefined],
] as const)('%s (system: %s) switches to context %s', (keys, system, digit) => {
  expect(contextDigitFromKey(press(keys), system === 'mac')).toBe(digit);
});

test('the personal context has the digit after the organisations, but none if there are nine', () => {
  const orgs = Array.from({ length: 9 }, (_, i) => ({ id: `o${i}` }));
  // With two organisations, digit 3 gives null for the personal context, while undefined means
  // that digit 4 has no context.
  expect([1, 2, 3, 4].map((digit) => contextForDigit(orgs.slice(0, 2), digit))).toEqual([
    'o0',
    'o1',
    null,
    undefined,
  ]);
  expect(contextForDigit(orgs, 9)).toBe('o8');
});

test.each([
  ['K KeyK', 'k'],
  ['л KeyK', 'k'],
  ['σ KeyS', 's'],
  ['б Comma', ','],
  // A Latin letter counts as itself, whatever the key's position.
  ['k KeyV', 'k'],
  ['ö Semicolon', 'ö'],
  ['ArrowUp ArrowUp', 'arrowup'],
])('%s counts as %s in a shortcut', (keys, letter) => {
  // The Control mark is there because `press` expects modifiers as the first part.
  expect(latinKey(press(`⌃ ${keys}`))).toBe(letter);
});

// Any additional modifier, such as Shift, rules the shortcut out. `ø` still counts because of its
// position `KeyO`.
test('the context switcher opens only with its exact shortcut', () => {
  expect(isSwitcherShortcut(press('⌃⌘ o KeyO'), true)).toBe(true);
  expect(isSwitcherShortcut(press('⌃⌥ ø KeyO'), false)).toBe(true);
  expect(isSwitcherShortcut(press('⌃ o KeyO'), false)).toBe(false);
  expect(isSwitcherShortcut(press('⌃⌘⇧ o KeyO'), true)).toBe(false);
});
