/*
 * Pins down which parts of a tool call the capsule may show. The first test puts one telltale word
 * into several arguments and searches the serialized steps for it; the second compares whole steps
 * with the expected ones, including shortened and missing targets.
 */
import { expect, test } from 'vitest';
import { stepFor } from './step-for';

test('typed texts, commands and hints are not shown in the capsule', () => {
  const secret = {
    text: 'geheim',
    command: 'geheim',
    target: 'geheim',
    app: 'geheim',
    label: 'geheim',
    path: 'geheim',
  };
  // `constructor` is a property that plain objects inherit, so it would show if a tool name were
  // looked up without an own-property check.
  const tools = [
    'os_type',
    'os_keyboard_type',
    'os_run_command',
    'os_clipboard_write',
    'os_screen_ui',
    'constructor',
  ];
  expect(JSON.stringify(tools.map((tool) => stepFor(tool, secret)))).not.toContain('geheim');
});

// In the row with seven keys, the number 3 is dropped first, then the first five of the remaining
// six are kept.
test.each([
  ['os_click', { label: '  Neue   Nachricht ' }, { kind: 'clickLabel', target: 'Neue Nachricht' }],
  ['os_click', { label: '  ' }, { kind: 'click' }],
  ['os_launch_app', { app: 'x'.repeat(50) }, { kind: 'launch', target: `${'x'.repeat(39)}…` }],
  ['os_list_files', { path: '/Users/mira/Rechnungen/' }, { kind: 'listFiles', target: 'Rechnungen' }],
  ['os_read_file', { path: 'C:\\Users\\Mira\\a b.txt' }, { kind: 'readFile', target: 'a b.txt' }],
  ['os_list_files', { path: '/' }, { kind: 'listFiles', target: '/' }],
  ['os_read_file', undefined, { kind: 'readFile' }],
  [
    'os_keyboard_press',
    { keys: ['cmd', 'shift', 3, 'a-very-long-key-name', 'a', 'b', 'c'] },
    { kind: 'keys', keys: ['cmd', 'shift', 'a-very-long-', 'a', 'b'] },
  ],
  ['os_keyboard_press', { keys: [] }, { kind: 'keys' }],
  ['os_screen_ui', { kind: 'ask' }, { kind: 'ask' }],
])('the step for %s %j is shown', (tool, args, step) => expect(stepFor(tool, args)).toEqual(step));
