import { lstatSync, readlinkSync, realpathSync } from 'node:fs';
import nodePath, { type PlatformPath } from 'node:path';

const MAX_LINKS = 32;

const DRIVE = /^\\\\[?.]\\(?:[a-z]:|volume\{[\da-f-]+\})(?=\\|$)/i;

/**
 * Whether a Windows path may lead to another computer: "\\server\share", or any device that is neither a drive nor a
 * volume, since some of these devices stand for the network.
 */
export const isNetworkPath = (path: string): boolean => path.startsWith('\\\\') && !DRIVE.test(path);

/**
 * Returns the Windows device in a path, or null. Through a device, files have names that are on no deny list.
 * A name of fewer than three letters doesn't count: in a command, it is more likely part of a search pattern.
 */
export const hiddenDevice = (path: string): string | null =>
  DRIVE.test(path) ? null : (/^\\\\[?.]\\(?!(?:unc|pipe)\\)[a-z]{3}[^\\]*(?=\\.)/i.exec(path)?.[0] ?? null);

/** Whether a Windows path names a stream of a file. One of them marks downloads, about which Windows then warns. */
export const namesStream = (path: string): boolean =>
  path.replace(/^(?:\\\\[?.]\\)?[a-z]:/i, '').includes(':');

/**
 * Returns the path with every link followed, even if nothing exists there yet. Writing through a link creates its
 * missing target, so it is the target that has to be checked.
 */
export function realPathOf(
  path: string,
  depth = 0,
  rules: PlatformPath = nodePath,
  known = new Map<string, string>(),
): string {
  // To look up a network path, Windows would send the person's credentials to that computer before they allow anything.
  if (isNetworkPath(path)) return path;
  const found = known.get(path) ?? lookUp(path, depth, rules, known);
  // Don't keep results from within a chain of links: there, the search may have stopped at its limit.
  if (depth === 0) known.set(path, found);
  return found;
}

function lookUp(path: string, depth: number, rules: PlatformPath, known: Map<string, string>): string {
  let isLink = false;
  try {
    // Most words of a command name no file, and this is the fastest way to find out.
    const entry = lstatSync(path, { throwIfNoEntry: false });
    isLink = entry?.isSymbolicLink() ?? false;
    if (entry) return realpathSync.native(path);
  } catch {}
  const folder = rules.dirname(path);
  if (folder === path) return path;
  const realFolder = realPathOf(folder, depth, rules, known);
  // `join` would be slower: it normalises the whole path again for each of its parts.
  const missing =
    (realFolder.endsWith(rules.sep) ? realFolder : realFolder + rules.sep) + rules.basename(path);
  if (!isLink || depth >= MAX_LINKS) return missing;
  let target: string;
  try {
    target = readlinkSync(missing);
  } catch {
    return missing;
  }
  return realPathOf(rules.resolve(realFolder, target), depth + 1, rules, known);
}
