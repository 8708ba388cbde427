import { existsSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';
import { APP_DISPLAY_NAME } from '../app-name';

/** Writes or deletes the entry in the autostart folder, from which Linux desktops start programs at login. */
export function writeDesktopEntry(file: string, enabled: boolean, program: string, argument: string): void {
  if (!enabled) {
    rmSync(file, { force: true });
    return;
  }
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(file, desktopEntry(program, argument));
}

/** Returns whether the person disabled the entry. Desktops store that in the entry itself. */
export const isSwitchedOff = (file: string): boolean =>
  existsSync(file) && /^(Hidden=true|X-GNOME-Autostart-enabled=false)\s*$/m.test(readFileSync(file, 'utf8'));

export const desktopEntry = (program: string, argument: string): string =>
  [
    '[Desktop Entry]',
    'Type=Application',
    `Name=${APP_DISPLAY_NAME}`,
    `Exec=${quoted(program)} ${argument}`,
    'Terminal=false',
    '',
  ].join('\n');

/** Escapes a path for the command line, then doubles the backslashes, which the entry's own syntax requires. */
const quoted = (path: string) =>
  `"${path
    .replace(/["`$\\]/g, '\\$&')
    .replaceAll('\\', '\\\\')
    .replaceAll('%', '%%')}"`;
