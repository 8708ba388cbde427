import { win32 } from 'node:path';
import type { Environment } from './guard-context';

/** Returns the folders that Windows' variables stand for, by the variables' names in lower case. */
export function winFolderVars(home: string, env: Environment): Record<string, string> {
  const programData = env.ProgramData || 'C:\\ProgramData';
  const systemRoot = env.SystemRoot || 'C:\\Windows';
  const temp = env.TEMP || win32.join(home, 'AppData\\Local\\Temp');
  return {
    userprofile: home,
    home,
    homepath: home,
    appdata: env.APPDATA || win32.join(home, 'AppData\\Roaming'),
    localappdata: env.LOCALAPPDATA || win32.join(home, 'AppData\\Local'),
    temp,
    tmp: env.TMP || temp,
    programdata: programData,
    allusersprofile: env.ALLUSERSPROFILE || programData,
    systemroot: systemRoot,
    windir: env.windir || systemRoot,
    programfiles: env.ProgramFiles || 'C:\\Program Files',
    onedrive: env.OneDrive || win32.join(home, 'OneDrive'),
  };
}

/**
 * Returns the local path that a network path may stand for, or null. The server's name doesn't matter: this computer
 * has many names itself, and "\\wsl$\<system>\mnt\c" is its own drive C.
 */
export function localPathOf(path: string, home: string, env: Environment): string | null {
  const [, server = '', share = '', rest = ''] =
    /^\\\\(?:[?.]\\unc\\)?([^\\]+)\\([^\\]+)(.*)$/is.exec(path) ?? [];
  // Linux on Windows has its own home folders. They are treated like the person's, because private keys are in folders
  // with the same names, such as ".ssh".
  const linuxHome = /^wsl(\$|\.localhost)$/i.test(server) && /^\\(?:home\\[^\\]+|root)(?=\\|$)/i.exec(rest);
  if (linuxHome) return win32.join(home, rest.slice(linuxHome[0].length));
  const mounted = /^\\mnt\\([a-z])(?=\\|$)/i.exec(rest);
  if (mounted) return win32.join(`${mounted[1]}:\\`, rest.slice(mounted[0].length));
  if (/^[a-z]\$$/i.test(share)) return win32.join(`${share[0]}:\\`, rest);
  if (/^admin\$$/i.test(share)) return win32.join(env.SystemRoot || 'C:\\Windows', rest);
  return /^users$/i.test(share) ? win32.join(win32.dirname(home), rest) : null;
}

/** Returns the system's own folders, which are blocked by default. */
export const defaultBlockedPathsWin = (env: Environment = process.env): string[] => [
  ...new Set([
    env.SystemRoot || env.windir || 'C:\\Windows',
    env.ProgramFiles || 'C:\\Program Files',
    env['ProgramFiles(x86)'] || 'C:\\Program Files (x86)',
    env.ProgramData || 'C:\\ProgramData',
    'C:\\$Recycle.Bin',
    'C:\\System Volume Information',
    'C:\\Recovery',
  ]),
];
