import { win32 } from 'node:path';
import type { Environment } from './guard-context';

/** The folders behind Windows' variables, by their names in lower case. */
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
 * Where this computer keeps what a network name may mean, or null. Whichever server is named: it has many names
 * itself, and "\\\\wsl$\\<system>\\mnt\\c" is its drive as well.
 */
export function localPathOf(path: string, home: string, env: Environment): string | null {
  const [, server = '', share = '', rest = ''] =
    /^\\\\(?:[?.]\\unc\\)?([^\\]+)\\([^\\]+)(.*)$/is.exec(path) ?? [];
  // Linux within Windows has a home of its own, with keys by the same names.
  const linuxHome = /^wsl(\$|\.localhost)$/i.test(server) && /^\\(?:home\\[^\\]+|root)(?=\\|$)/i.exec(rest);
  if (linuxHome) return win32.join(home, rest.slice(linuxHome[0].length));
  const mounted = /^\\mnt\\([a-z])(?=\\|$)/i.exec(rest);
  if (mounted) return win32.join(`${mounted[1]}:\\`, rest.slice(mounted[0].length));
  if (/^[a-z]\$$/i.test(share)) return win32.join(`${share[0]}:\\`, rest);
  if (/^admin\$$/i.test(share)) return win32.join(env.SystemRoot || 'C:\\Windows', rest);
  return /^users$/i.test(share) ? win32.join(win32.dirname(home), rest) : null;
}

/** The system's own folders, blocked until the person says otherwise. */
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
