import nodePath, { type PlatformPath, win32 } from 'node:path';
import {
  ABS_BLOCKED,
  COMMAND_RE,
  COMMAND_RE_WIN,
  HOME_BLOCKED,
  HOME_BLOCKED_RE,
  WIN_ABS_BLOCKED,
  WIN_HOME_BLOCKED,
  WIN_HOME_BLOCKED_RE,
} from './deny-lists';
import { expandHome, expandHomeWin } from './expand-home';
import { environmentOf, type GuardContext } from './guard-context';
import { lower, winKey } from './path-keys';
import { localPathOf } from './windows-folders';

/** The rules that differ between macOS and Windows. The guards themselves are the same. */
interface SystemRules {
  paths: PlatformPath;
  /** Returns the form in which paths are compared. */
  key(path: string): string;
  expandHome(path: string, home: string, context: GuardContext): string;
  /** Returns the plain path for an alias such as "\\server\c$\x" or "/System/Volumes/Data/x", or null if it is none. */
  localPath(path: string, home: string, context: GuardContext): string | null;
  homeBlocked: string[];
  homeBlockedRe: RegExp[];
  /** Returns the blocked absolute paths, each with the places where it is on this computer. */
  absBlocked(context: GuardContext): { entry: string; places: string[] }[];
  /** Formats a path in the home folder for messages. */
  shown(homeRelative: string): string;
  commandRe: RegExp[];
  pathLike: RegExp;
}

/** Prefixes under which macOS offers the same files as at the root. */
const MAC_PREFIX = /^(?:\/(?:system\/volumes\/data|\.nofollow|\.resolve\/\d+)(?=\/))+/i;

const macRules: SystemRules = {
  paths: nodePath,
  key: lower,
  expandHome,
  localPath: (path) => (MAC_PREFIX.test(path) ? path.replace(MAC_PREFIX, '') : null),
  homeBlocked: HOME_BLOCKED,
  homeBlockedRe: HOME_BLOCKED_RE,
  absBlocked: () => ABS_BLOCKED.map((entry) => ({ entry, places: [entry] })),
  shown: (place) => `~/${place}`,
  commandRe: COMMAND_RE,
  pathLike: /\/|^(?:[~.]|\$HOME|\$\{HOME\})/,
};

const windowsRules: SystemRules = {
  paths: win32,
  key: winKey,
  expandHome: expandHomeWin,
  localPath: (path, home, context) => localPathOf(path, home, environmentOf(context)),
  homeBlocked: WIN_HOME_BLOCKED,
  homeBlockedRe: WIN_HOME_BLOCKED_RE,
  absBlocked(context) {
    const { SystemRoot, ProgramData } = environmentOf(context);
    const moved = [
      { usual: 'c:/windows', folder: SystemRoot },
      { usual: 'c:/programdata', folder: ProgramData },
    ];
    return WIN_ABS_BLOCKED.map((entry) => {
      const places = moved.flatMap(({ usual, folder }) =>
        folder && entry.startsWith(usual) ? [winKey(win32.resolve(folder)) + entry.slice(usual.length)] : [],
      );
      return { entry, places: [entry, ...places] };
    });
  },
  shown: (place) => `~\\${place.replaceAll('/', '\\')}`,
  commandRe: COMMAND_RE_WIN,
  pathLike: /[/\\]|^(?:[a-z]:|[~.%]|\$env:|\$\{env:|\$\{home\}|\$home\b)/i,
};

export const isWindows = (context: GuardContext): boolean =>
  (context.platform ?? process.platform) === 'win32';

export const rulesOf = (context: GuardContext): SystemRules => (isWindows(context) ? windowsRules : macRules);
