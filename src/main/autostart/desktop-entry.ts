import { existsSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';
import { APP_DISPLAY_NAME } from '../app-name';

/** Linux desktops start what has an entry in the person's autostart folder. */
export function writeDesktopEntry(file: string, enabled: boolean, program: string, argument: string): void {
  if (!enabled) {
    rmSync(file, { force: true });
    return;
  }
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(file, desktopEntry(program, argument));
}

/** Desktops have no place for it but the entry itself. */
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

/** Escaped once for the command line and, backslashes only, once more for the entry's own syntax. */
const quoted = (path: string) =>
  `"${path
    .replace(/["`$\\]/g, '\\$&')
    .replaceAll('\\', '\\\\')
    .replaceAll('%', '%%')}"`;
