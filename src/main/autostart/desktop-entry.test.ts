/*
 * Checks the escaping of paths in the Exec line, where `$` gets two backslashes and `%` is
 * doubled.
 */
import { expect, test } from 'vitest';
import { desktopEntry } from './desktop-entry';

test.each([
  ['/opt/Zavi Bolm/zavi-bolm', 'Exec="/opt/Zavi Bolm/zavi-bolm" --hidden'],
  ['/home/a/100% $HOME.AppImage', 'Exec="/home/a/100%% \\\\$HOME.AppImage" --hidden'],
])('the path %s is escaped in the Exec line', (program, line) => {
  expect(desktopEntry(program, '--hidden').split('\n')).toContain(line);
});
