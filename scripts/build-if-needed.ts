/*
 * Compares the newest modification time among the sources with that of the built page, and runs
 * `electron-vite build` if the page is missing or not newer.
 */
import { spawnSync } from 'node:child_process';
import { readdirSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';

const root = fileURLToPath(new URL('..', import.meta.url));
const sources = ['src', 'packages', 'electron.vite.config.ts', 'package-lock.json'];

/**
 * A missing path counts as 0. A folder's own time counts too, so that deleting or renaming a file
 * in it also leads to a build.
 */
function newest(path: string): number {
  const stats = statSync(path, { throwIfNoEntry: false });
  if (!stats?.isDirectory()) return stats?.mtimeMs ?? 0;
  const names = readdirSync(path).filter((name) => name !== 'node_modules');
  return Math.max(stats.mtimeMs, ...names.map((name) => newest(join(path, name))));
}

/** Builds the application unless the last build is newer than every source. */
export function buildIfNeeded(): void {
  const built = statSync(join(root, 'out/renderer/index.html'), { throwIfNoEntry: false })?.mtimeMs ?? 0;
  if (Math.max(...sources.map((name) => newest(join(root, name)))) < built) return;
  console.info('Building the application …');
  const program = fileURLToPath(import.meta.resolve('electron-vite')).replace(
    /dist.*$/,
    'bin/electron-vite.js',
  );
  // The output is collected and appears only in the error if the build fails.
  const { status, stdout, stderr } = spawnSync(process.execPath, [program, 'build'], {
    cwd: root,
    encoding: 'utf8',
  });
  if (status !== 0) throw new Error(`The build failed:\n${stdout}${stderr}`);
}
