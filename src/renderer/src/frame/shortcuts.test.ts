import { expect, test } from 'vitest';
import { latinKey } from '@/ui/latin-key';
import { contextDigitFromKey, contextForDigit, isSwitcherShortcut } from './context-keys';
import { navKeyDirection } from './nav-keys';

const NONE = { metaKey: false, ctrlKey: false, altKey: false, shiftKey: false };
const MARKS = { '⌘': 'metaKey', '⌃': 'ctrlKey', '⌥': 'altKey', '⇧': 'shiftKey' } as const;

/** `⌘ [ BracketLeft`: modifiers, key value, key position. */
function press(text: string) {
  const [marks = '', key = '', code = ''] = text.split(' ');
  const held = [...marks].flatMap((mark) =>
    mark in MARKS ? [[MARKS[mark as keyof typeof MARKS], true]] : [],
  );
  return { ...NONE, ...Object.fromEntries(held), key, code };
}

test.each([
  // German: the bracket needs Alt on macOS and the position holds a letter.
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
  // Alt Gr arrives as Control with Alt: it writes a bracket.
  ['⌃⌥ [ Digit8', 'other', 'text', null],
  ['⌃⌥ ArrowLeft', 'other', 'none', null],
  ['⌘ [ BracketLeft', 'other', 'none', null],
  ['⌃ BrowserBack', 'other', 'text', -1],
] as const)('%s on %s with focus on %s goes %s', (keys, system, focus, direction) => {
  expect(navKeyDirection(press(keys), system === 'mac', focus)).toBe(direction);
});

test.each([
  ['⌘ 2 Digit2', 'mac', 2],
  ['⌘ é Digit2', 'mac', 2],
  ['⌃ 2 Digit2', 'mac', undefined],
  ['⌘⌥ 2 Digit2', 'mac', undefined],
  ['⌃ 2 Numpad2', 'other', 2],
  ['⌃⇧ 2 Digit2', 'other', undefined],
  ['⌃ 0 Digit0', 'other', undefined],
] as const)('%s on %s means context %s', (keys, system, digit) => {
  expect(contextDigitFromKey(press(keys), system === 'mac')).toBe(digit);
});

test('the personal context has the digit after the organisations, and none after nine of them', () => {
  const orgs = Array.from({ length: 9 }, (_, i) => ({ id: `o${i}` }));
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
  // The Latin letter holds, wherever it lies.
  ['k KeyV', 'k'],
  ['ö Semicolon', 'ö'],
  ['ArrowUp ArrowUp', 'arrowup'],
])('%s counts as %s in a shortcut', (keys, letter) => {
  expect(latinKey(press(`⌃ ${keys}`))).toBe(letter);
});

test('the switcher opens with its own combination only', () => {
  expect(isSwitcherShortcut(press('⌃⌘ o KeyO'), true)).toBe(true);
  expect(isSwitcherShortcut(press('⌃⌥ ø KeyO'), false)).toBe(true);
  expect(isSwitcherShortcut(press('⌃ o KeyO'), false)).toBe(false);
  expect(isSwitcherShortcut(press('⌃⌘⇧ o KeyO'), true)).toBe(false);
});
