/*
 * Pins down that a report becomes at most one log line: line breaks in the message or the stack
 * don't survive, lengths are capped, and a report without usable text gives null.
 */
import { expect, test } from 'vitest';
import { rendererErrorLine } from './renderer-error-line';

test('an entry is always exactly one line, whatever the page sends', () => {
  // 'attack' has no whitespace after `at`, and 'at ' is trimmed to a bare 'at', so neither counts
  // as a frame.
  const frames = ['', 'at Row', 'attack', '  at\tList\r2026-01-01 [caught] v9 "forged"', 'at '];
  expect(
    rendererErrorLine(
      { kind: 'caught', message: 'a "b"\r\nsecond', componentStack: frames.join('\n') },
      '2.0',
    ),
  ).toBe('[caught] v2.0 "a \\"b\\"\\r" | at Row < at List 2026-01-01 [caught] v9 "forged"');
});

test('long entries are cut, empty ones dropped', () => {
  const componentStack = 'at Row\n'.repeat(50);
  // `kind` is compared exactly, so 'CAUGHT' is logged as uncaught.
  const line = rendererErrorLine({ kind: 'CAUGHT', message: 'x'.repeat(400), componentStack }, '2.0') ?? '';
  expect(line.startsWith(`[uncaught] v2.0 "${'x'.repeat(300)}" | `)).toBe(true);
  expect(line.split(' < ')).toHaveLength(40);
  expect(rendererErrorLine({ message: 7 }, '2.0')).toBeNull();
  expect(rendererErrorLine('text', '2.0')).toBeNull();
});
