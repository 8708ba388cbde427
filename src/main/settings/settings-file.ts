import { readFileSync, renameSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { replaceWholeSync } from '@shared/application/replace-whole';
import { app } from 'electron';
import type { z } from 'zod';

type Shape = Record<string, z.ZodType>;
type Values = Record<string, unknown>;

/** Whoever holds the file, a virus scanner or a backup, lets go of it sooner or later. */
const ERASE_AGAIN_MS = 500;

export interface SettingsFile<Keys extends Shape> {
  get<K extends keyof Keys & string>(key: K): z.infer<Keys[K]>;
  set<K extends keyof Keys & string>(key: K, value: z.infer<Keys[K]>): void;
  delete(...keys: (keyof Keys & string)[]): void;
}

/**
 * A small file of settings in the user-data folder. Each key has a schema that repairs what it reads (`catch`),
 * so a file changed by hand or by an older version never breaks the application. Keys that no schema names stay.
 * On a full or locked disk what was set holds until the application ends, and the next write takes it along; what was
 * deleted is taken off the disk as soon as that can be done.
 */
export function settingsFile<Keys extends Shape>(name: string, keys: Keys, mode = 0o644): SettingsFile<Keys> {
  let loaded: Values | null = null;
  /** What was set while the file could not be read; it joins the rest as soon as that can be. */
  let unsaved: Values = {};
  let patience = 5;
  /** What the schemas made of the values; some are read often and are long. */
  const parsed = new Map<string, unknown>();
  // Where the folder lies is settled only once the application has started.
  const path = () => join(app.getPath('userData'), `${name}.json`);
  const values = (): Values => {
    if (loaded) return loaded;
    let stored = readRecord(path());
    // A virus scanner, for one, holds a file for a moment; without it the person would start signed out.
    for (; !stored && patience > 0; patience--) {
      Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, 40);
      stored = readRecord(path());
    }
    if (!stored) return unsaved;
    loaded = { ...stored, ...unsaved };
    return loaded;
  };
  /** Whether the values are on the disk now. */
  const store = (): boolean => {
    const next = values();
    if (!loaded) {
      console.warn(`[Bolm] ${path()} can't be read now; what changes is kept until it can.`);
      return false;
    }
    try {
      replaceWholeSync(path(), `${JSON.stringify(next, null, 2)}\n`, mode);
      return true;
    } catch (error) {
      console.warn(`[Bolm] ${path()} could not be written.`, error);
      return false;
    }
  };
  const hold = (next: Values): void => {
    parsed.clear();
    if (loaded) loaded = next;
    else unsaved = next;
  };
  let again: ReturnType<typeof setTimeout> | undefined;
  /** A sign-in that was ended must not come back with the next start: rather no file than the old one. */
  const takeOffDisk = (): void => {
    clearTimeout(again);
    if (store()) return;
    try {
      rmSync(path(), { force: true });
    } catch {
      if (!again) app.once('will-quit', takeOffDisk);
      again = setTimeout(takeOffDisk, ERASE_AGAIN_MS);
      return;
    }
    if (!loaded) store();
  };
  return {
    get(key) {
      if (parsed.has(key)) return parsed.get(key) as never;
      const value = keys[key]?.parse(values()[key]);
      if (loaded) parsed.set(key, value);
      return value as never;
    },
    set(key, value) {
      hold({ ...values(), [key]: value });
      store();
    },
    delete(...gone) {
      const before = values();
      if (loaded && gone.every((key) => before[key] === undefined)) return;
      // Not only left out: a file that can't be read now may hold them.
      hold({ ...before, ...Object.fromEntries(gone.map((key) => [key, undefined])) });
      takeOffDisk();
    },
  };
}

/** Null when there is a file that can't be read now: it is neither empty nor to be overwritten. */
function readRecord(path: string): Values | null {
  let text: string;
  try {
    text = readFileSync(path, 'utf8');
  } catch (error) {
    return (error as NodeJS.ErrnoException).code === 'ENOENT' ? {} : null;
  }
  try {
    const value: unknown = JSON.parse(text);
    if (value !== null && typeof value === 'object' && !Array.isArray(value)) return { ...value };
  } catch {}
  const aside = `${path}.broken`;
  console.warn(`[Bolm] ${path} is unreadable and was moved to ${aside}.`);
  try {
    renameSync(path, aside);
  } catch {}
  return {};
}
