import { closeSync, fstatSync, openSync, readFileSync, renameSync, rmSync, writeSync } from 'node:fs';
import { join } from 'node:path';
import { writeAtomicallySync } from '@shared/application/write-atomically';
import { app } from 'electron';
import type { z } from 'zod';

type Shape = Record<string, z.ZodType>;
type Values = Record<string, unknown>;

const RETRY_MS = 2000;
/** How often reading locked files is retried, for all files together, with pauses of 40 ms. */
let readRetries = 50;

/** The paths that have an owner. Two owners of one file would overwrite each other's changes. */
const ownedPaths = new Set<string>();

const lateReaders = new Set<() => void>();

/** Adds a listener that is called when a locked file can be read at last, if its settings were changed before that. */
export function onReadLate(listener: () => void): void {
  lateReaders.add(listener);
}

export interface SettingsFile<Keys extends Shape> {
  get<K extends keyof Keys & string>(key: K): z.infer<Keys[K]>;
  /** A new value that depends on the old one must be a function, because the file may not be readable yet. */
  set<K extends keyof Keys & string>(key: K, value: z.infer<Keys[K]> | Next<z.infer<Keys[K]>>): void;
  delete(...keys: (keyof Keys & string)[]): void;
}

type Next<Value> = (now: Value) => Value;

/**
 * A small file of settings in the user-data folder. Each key has a schema that repairs what it reads (`catch`),
 * so a file changed by hand or by an older version never breaks the application. Keys without a schema are kept.
 * If writing fails, for example on a full disk, it is retried until it succeeds, and at quit.
 */
export function settingsFile<Keys extends Shape>(name: string, keys: Keys, mode = 0o644): SettingsFile<Keys> {
  let loaded: Values | null = null;
  /** Changes that were made while the file couldn't be read. They are applied to its content once it can be. */
  let pendingChanges: Next<Values>[] = [];
  /** Cache of the parsed values, because some are long and read often. */
  const parsed = new Map<string, unknown>();
  let ownPath: string | undefined;
  // Determined on first use, because the user-data folder is set only during the start.
  const path = (): string => {
    if (ownPath) return ownPath;
    const file = join(app.getPath('userData'), `${name}.json`);
    if (ownedPaths.has(file)) throw new Error(`The settings file "${name}" has an owner already.`);
    ownedPaths.add(file);
    ownPath = file;
    return ownPath;
  };
  const values = (): Values => {
    if (loaded) return loaded;
    let stored = readRecord(path());
    // A virus scanner, for example, may lock the file for a moment. Without waiting, the person would start signed out.
    for (; !stored && readRetries > 0; readRetries--) {
      Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, 40);
      stored = readRecord(path());
    }
    const now = pendingChanges.reduce((before, change) => change(before), stored ?? {});
    if (stored) loaded = now;
    if (stored && pendingChanges.length > 0) for (const listener of lateReaders) setImmediate(listener);
    return now;
  };
  const change = (next: Next<Values>): void => {
    const changed = next(values());
    parsed.clear();
    if (loaded) loaded = changed;
    else pendingChanges = [...pendingChanges, next];
  };

  let retryTimer: ReturnType<typeof setTimeout> | undefined;
  /** Set by `delete`: if the file can't be rewritten, it is removed, so that an ended sign-in doesn't come back. */
  let mustErase = false;
  const store = (): void => {
    clearTimeout(retryTimer);
    if (isWritten() || (mustErase && isErased() && isWritten())) {
      retryTimer = undefined;
      mustErase = false;
      app.off('quit', store);
      return;
    }
    if (!retryTimer) app.once('quit', store);
    retryTimer = setTimeout(store, RETRY_MS);
  };
  const isWritten = (): boolean => {
    try {
      const next = values();
      if (!loaded) throw new Error('It can’t be read.');
      const text = `${JSON.stringify(next, null, 2)}\n`;
      try {
        writeAtomicallySync(path(), text, mode);
      } catch (error) {
        if ((error as NodeJS.ErrnoException).code !== 'ENOSPC') throw error;
        overwrite(path(), text);
      }
      return true;
    } catch (error) {
      if (!retryTimer) console.warn(`[Bolm] ${path()} can't be written now; that is tried again.`, error);
      return false;
    }
  };
  const isErased = (): boolean => {
    try {
      rmSync(path(), { force: true });
      return true;
    } catch {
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
      const before = values()[key];
      const next = typeof value === 'function' ? (value as Next<unknown>) : () => value;
      change((all) => ({ ...all, [key]: next(keys[key]?.parse(all[key])) }));
      if (!loaded || loaded[key] !== before) store();
    },
    delete(...gone) {
      const before = values();
      if (loaded && gone.every((key) => before[key] === undefined)) return;
      // Set to undefined rather than left out, because a file that can't be read yet may contain these settings.
      change((all) => ({ ...all, ...Object.fromEntries(gone.map((key) => [key, undefined])) }));
      mustErase = true;
      store();
    },
  };
}

/** The unit in which file systems allocate disk space, in bytes. */
const BLOCK = 4096;

/**
 * Overwrites a file within the space that it already has, because a full disk has no room for a new one. Otherwise,
 * agents that were switched off would be on again after the next start.
 */
function overwrite(path: string, text: string): void {
  const file = openSync(path, 'r+');
  try {
    const { size } = fstatSync(file);
    // Spaces replace the rest of a longer old text.
    const bytes = Buffer.from(text + ' '.repeat(Math.max(0, size - Buffer.byteLength(text))));
    if (Math.ceil(bytes.length / BLOCK) > Math.ceil(size / BLOCK)) throw new Error('It has no room.');
    writeSync(file, bytes, 0, bytes.length, 0);
  } finally {
    closeSync(file);
  }
}

/** Returns null if the file exists but can't be read now. It must not be treated as empty or overwritten. */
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
