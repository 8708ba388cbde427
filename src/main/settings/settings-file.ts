import { mkdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { app } from 'electron';
import type { z } from 'zod';

type Shape = Record<string, z.ZodType>;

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
  let loaded: { path: string; values: Record<string, unknown> } | null = null;
  /** What the schemas made of the values; some are read often and are long. */
  const parsed = new Map<string, unknown>();
  // Opened on first use: where the folder lies is settled only once the application has started.
  const file = () => {
    if (!loaded) {
      const path = join(app.getPath('userData'), `${name}.json`);
      loaded = { path, values: readRecord(path) };
    }
    return loaded;
  };
  const write = (values: Record<string, unknown>): boolean => {
    const { path } = file();
    loaded = { path, values };
    parsed.clear();
    try {
      writeWhole(path, `${JSON.stringify(values, null, 2)}\n`, mode);
      return true;
    } catch (error) {
      console.warn(`[Bolm] ${path} could not be written.`, error);
      return false;
    }
  };
  return {
    get(key) {
      if (!parsed.has(key)) parsed.set(key, keys[key]?.parse(file().values[key]));
      return parsed.get(key) as never;
    },
    set(key, value) {
      write({ ...file().values, [key]: value });
    },
    delete(...gone) {
      const { path, values } = file();
      if (!gone.some((key) => key in values)) return;
      const rest = Object.entries(values).filter(([key]) => !gone.includes(key));
      // A sign-in that was ended must not come back with the next start: rather no file than the old one.
      if (!write(Object.fromEntries(rest))) rmSync(path, { force: true });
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

function readRecord(path: string): Record<string, unknown> {
  let text: string;
  try {
    text = readFileSync(path, 'utf8');
  } catch {
    return {};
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
