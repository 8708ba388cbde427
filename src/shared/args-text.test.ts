/*
 * Checks splitting and joining of argument lines with the same examples.
 */
import { expect, test } from 'vitest';
import { joinArgsText, splitArgsText } from './args-text';

test.each<[string, string[]]>([
  ['  serve --port 80  ', ['serve', '--port', '80']],
  [`"a b" 'c "d"' e"f g"h`, ['a b', 'c "d"', 'ef gh']],
  [String.raw`"C:\new \"x\" \\" '\n' a\ b \"`, [String.raw`C:\new "x" ${'\\'}`, String.raw`\n`, 'a b', '"']],
  [`"" '' x\\`, ['', '', 'x\\']],
  ['"never closed, $HOME *', ['never closed, $HOME *']],
])('%s is split as in a shell, but nothing is expanded', (line, args) => {
  expect(splitArgsText(line)).toEqual(args);
  // The joined line may be quoted differently from the original, as a\ b becomes "a b", so only
  // the arguments are compared after the round trip.
  expect(splitArgsText(joinArgsText(args))).toEqual(args);
});
