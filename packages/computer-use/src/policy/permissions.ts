import { posix, win32 } from 'node:path';
import { z } from 'zod';
import {
  isCurrentOwner,
  removeForCurrentOwner,
  setForCurrentOwner,
  valueOfCurrentOwner,
} from '../device/owner';
import { defaultBlockedPathsWin } from '../guards/windows-folders';
import { IS_WIN } from '../platform';
import { dependencies, type SettingsFile } from '../setup';

const MAX_READ_PATHS = 50;

const BLOCKED_PATHS: unknown[] = IS_WIN
  ? defaultBlockedPathsWin()
  : [
      '/System',
      '/Library',
      '/private',
      '/usr',
      '/bin',
      '/sbin',
      '/etc',
      '/var',
      '/cores',
      '/opt/homebrew/bin',
    ];

const PER_MINUTE = 30;
const perMinute = (most: number) => Math.min(Math.max(Math.round(most || PER_MINUTE), 1), 120);

/** The permissions that the person gives agents on this computer. Invalid values are replaced by the defaults. */
const shape = z.looseObject({
  level: z.enum(['supervised', 'semi-auto', 'autonomous']).catch('semi-auto'),
  blockedPaths: z.array(z.unknown()).catch(BLOCKED_PATHS),
  readAllowedPaths: z.array(z.unknown()).catch([]),
  maxActionsPerMinute: z.coerce.number().catch(PER_MINUTE).transform(perMinute),
  workWhenLocked: z.boolean().catch(false),
  screenUi: z.boolean().catch(true),
});

export type OSModePermissions = z.infer<typeof shape>;

const stored = z.looseObject({}).catch({});
const keys = {
  /** The permissions of older versions, which all people shared. */
  osPermissions: stored,
  /** Each person's permissions, by the key from `currentOwner`, which is usually their id. */
  permissionsOf: z.record(z.string(), stored.pipe(shape)).catch({}),
};
let opened: SettingsFile<typeof keys> | undefined;
const file = () => {
  opened ??= dependencies().settingsFile('os-mode', keys);
  return opened;
};

export function getPermissions(): OSModePermissions {
  const older = file().get('osPermissions');
  const before = shape.parse(older);
  const own = valueOfCurrentOwner(file().get('permissionsOf'), before) ?? limitsOf(before);
  // Paths that were blocked in the older, shared permissions stay blocked for everyone.
  const closed = older.blockedPaths ? before.blockedPaths : [];
  return { ...own, blockedPaths: [...new Set([...own.blockedPaths, ...closed])] };
}

/**
 * Returns the permissions of a person who hasn't chosen any yet. They inherit only the restrictions from the permissions
 * that all people shared in older versions.
 */
const limitsOf = ({ level, blockedPaths, maxActionsPerMinute, screenUi }: OSModePermissions) =>
  shape.parse({
    level: level === 'supervised' ? level : 'semi-auto',
    blockedPaths,
    maxActionsPerMinute: Math.min(maxActionsPerMinute, PER_MINUTE),
    screenUi,
  });

export function setPermissions(patch: Partial<OSModePermissions>): OSModePermissions {
  const next = shape.parse({ ...getPermissions(), ...patch });
  next.readAllowedPaths = absoluteOnce(next.readAllowedPaths).slice(0, MAX_READ_PATHS);
  file().set('permissionsOf', setForCurrentOwner(next));
  return next;
}

/** Deletes the current person's permissions. */
export function forgetPermissions(): void {
  if (isCurrentOwner()) file().set('osPermissions', ({ blockedPaths }) => ({ blockedPaths }));
  file().set('permissionsOf', removeForCurrentOwner());
}

function absoluteOnce(paths: unknown[]): string[] {
  const { isAbsolute } = IS_WIN ? win32 : posix;
  return [...new Set(paths.filter((path): path is string => typeof path === 'string' && isAbsolute(path)))];
}
