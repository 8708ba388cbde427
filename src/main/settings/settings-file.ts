import { mkdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { app } from 'electron';
import type { z } from 'zod';

type Shape = Record<string, z.ZodType>;
type Values = Record<string, unknown>;

export interface SettingsFile<Keys extends Shape> {
  get<K extends keyof Keys & string>(key: K): z.infer<Keys[K]>;
  set<K extends keyof Keys & string>(key: K, value: z.infer<Keys[K]>): void;
  delete(...keys: (keyof Keys & string)[]): void;
}

/**
 * A small file of settings in the user-data folder. Each key has a schema that repairs what it reads (`catch`),
 * so a file changed by hand or by an older version never breaks the application. Keys that no schema names stay.
 * On a full or locked disk what was set holds until the application ends, and the next write takes it along.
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
  const write = (next: Values): boolean => {
    parsed.clear();
    if (!loaded) {
      unsaved = next;
      console.warn(`[Bolm] ${path()} can't be read now; what changes is kept until it can.`);
      return false;
    }
    loaded = next;
    try {
      writeWhole(path(), `${JSON.stringify(next, null, 2)}\n`, mode);
      return true;
    } catch (error) {
      console.warn(`[Bolm] ${path()} could not be written.`, error);
      return false;
    }
  };
  return {
    get(key) {
      if (parsed.has(key)) return parsed.get(key) as never;
      const value = keys[key]?.parse(values()[key]);
      if (loaded) parsed.set(key, value);
      return value as never;
    },
    set(key, value) {
      write({ ...values(), [key]: value });
    },
    delete(...gone) {
      values();
      const unread = !loaded;
      // A sign-in that was ended must not come back with the next start: rather no file than the old one.
      if (unread) rmSync(path(), { force: true });
      const before = values();
      if (!unread && !gone.some((key) => key in before)) return;
      const rest = Object.entries(before).filter(([key]) => !gone.includes(key));
      if (!write(Object.fromEntries(rest))) rmSync(path(), { force: true });
    },
  };
}

/** Through a neighbouring file, so that a crash leaves the old file or the new one, never half of it. */
function writeWhole(path: string, text: string, mode: number): void {
  const fresh = `${path}.new`;
  mkdirSync(dirname(path), { recursive: true });
  writeFileSync(fresh, text, { mode });
  renameSync(fresh, path);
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
