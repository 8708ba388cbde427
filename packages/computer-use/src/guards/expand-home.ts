import { homedir } from 'node:os';
import { join, win32 } from 'node:path';
import { environmentOf, type GuardContext } from './guard-context';
import { winFolderVars } from './windows-folders';

/** Expands "~" and $HOME at the start of a path, as a shell does. */
export function expandHome(path: string, home = homedir()): string {
  const text = path.trim();
  const rest = /^(?:~|\$HOME|\$\{HOME\})(?:\/(.*))?$/s.exec(text);
  return rest ? join(home, rest[1] ?? '') : text;
}

const WIN_HOME = /^(?:~(?=[/\\]|$)|%homedrive%%homepath%)/i;
const WIN_VARIABLE = /^(?:%(\w+)%|\$\{env:(\w+)\}|\$env:(\w+)|\$\{(home)\}|\$(home)\b)/i;

/** Expands "~" and variables at the start of a path, as the Windows command line and PowerShell do. */
export function expandHomeWin(path: string, home: string, context: GuardContext = {}): string {
  // Windows treats "\??\" like "\\?\".
  const text = path.trim().replace(/^[\\/]\?\?[\\/]/, '\\\\?\\');
  const atHome = WIN_HOME.exec(text);
  if (atHome) return win32.join(home, text.slice(atHome[0].length));
  const variable = WIN_VARIABLE.exec(text);
  if (!variable) return text;
  const name = variable.slice(1).find(Boolean)?.toLowerCase() ?? '';
  const folder = winFolderVars(home, environmentOf(context))[name];
  return folder ? win32.join(folder, text.slice(variable[0].length)) : text;
}
