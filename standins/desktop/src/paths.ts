/*
 * Answers where the application and its data live. On import it finds the application's folder and
 * reads its manifest, which supplies the name used in the `userData` path. `paths.get` prefers a
 * path stored by `paths.set` and otherwise calls the default's function. Defaults are computed on
 * each call, so `logs` and `sessionData` follow a changed `userData`.
 */
import { existsSync, mkdirSync, readFileSync } from 'node:fs';
import { homedir, tmpdir } from 'node:os';
import { dirname, join, resolve } from 'node:path';

interface Manifest {
  name?: string;
  productName?: string;
  version?: string;
}

/** The application's folder: the nearest one above the started script that contains a `package.json`. */
export const appPath = findAppPath();
export const manifest: Manifest = readManifest(appPath);

function findAppPath(): string {
  let folder = dirname(resolve(process.argv[1] ?? '.'));
  if (process.env.VITEST) return process.cwd();
  while (!existsSync(join(folder, 'package.json'))) {
    // The root is its own parent, so the search ends there. For `/app/dist/main.js` it tries
    // `/app/dist`, then `/app`, then `/`.
    if (dirname(folder) === folder) return process.cwd();
    folder = dirname(folder);
  }
  return folder;
}

function readManifest(folder: string): Manifest {
  // A missing or malformed manifest counts as an empty one, and the name then falls back to
  // 'Electron'.
  try {
    return JSON.parse(readFileSync(join(folder, 'package.json'), 'utf8')) as Manifest;
  } catch {
    return {};
  }
}

/** Returns the home folder. Tests replace it with a temporary one, which then also contains the profile. */
const home = () => process.env.BOLM_STANDIN_HOME ?? homedir();
const appData = () => {
  // With a replaced home folder, all platforms share the Linux layout, so `APPDATA` can't lead out
  // of it.
  if (process.env.BOLM_STANDIN_HOME || process.platform === 'linux') return join(home(), '.config');
  return process.platform === 'darwin'
    ? join(home(), 'Library', 'Application Support')
    : (process.env.APPDATA ?? join(home(), 'AppData', 'Roaming'));
};

const changed = new Map<string, string>();
export const appName = { value: manifest.productName ?? manifest.name ?? 'Electron' };

const defaults: Record<string, () => string> = {
  home,
  appData,
  userData: () => join(appData(), appName.value),
  sessionData: () => paths.get('userData'),
  temp: () => (process.env.BOLM_STANDIN_HOME ? join(home(), 'tmp') : tmpdir()),
  exe: () => process.execPath,
  module: () => process.execPath,
  desktop: () => join(home(), 'Desktop'),
  documents: () => join(home(), 'Documents'),
  downloads: () => join(home(), 'Downloads'),
  music: () => join(home(), 'Music'),
  pictures: () => join(home(), 'Pictures'),
  videos: () => join(home(), 'Videos'),
  recent: () => join(home(), 'Recent'),
  logs: () => join(paths.get('userData'), 'logs'),
  crashDumps: () => join(paths.get('userData'), 'Crashpad'),
};

export const paths = {
  get(name: string): string {
    const path = changed.get(name) ?? defaults[name]?.();
    if (path === undefined) throw new Error(`Failed to get '${name}' path`);
    // Callers can write to these three at once. The other folders are returned without a check
    // that they exist.
    if (name === 'temp' || name === 'userData' || name === 'logs') mkdirSync(path, { recursive: true });
    return path;
  },
  set(name: string, path: string): void {
    if (!(name in defaults)) throw new Error(`Failed to set path: unknown name '${name}'`);
    // `resolve` also normalizes, so `/a/../b` is refused just like a relative path.
    if (resolve(path) !== path) throw new Error('Path must be absolute');
    changed.set(name, path);
  },
};
