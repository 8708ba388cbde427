import { lstatSync, readlinkSync, realpathSync } from 'node:fs';
import nodePath, { type PlatformPath } from 'node:path';

const MAX_LINKS = 32;

const DRIVE = /^\\\\[?.]\\(?:[a-z]:|volume\{[\da-f-]+\})(?=\\|$)/i;

/**
 * Whether a path of Windows may lead to another computer: "\\server\share", or any device that is neither a drive nor a
 * volume. Some of those are the network by another name.
 */
export const isNetworkPath = (path: string): boolean => path.startsWith('\\\\') && !DRIVE.test(path);

/**
 * A device of Windows behind which files have names that no list knows, or null. In a command, fewer than three letters
 * are rather a pattern to search for.
 */
export const hiddenDevice = (path: string): string | null =>
  DRIVE.test(path) ? null : (/^\\\\[?.]\\(?!(?:unc|pipe)\\)[a-z]{3}[^\\]*(?=\\.)/i.exec(path)?.[0] ?? null);

/**
 * The path with every link followed, also where nothing exists yet: writing through a link whose target is missing
 * would create that target, so the target is what gets judged.
 */
export function realPathOf(
  path: string,
  depth = 0,
  rules: PlatformPath = nodePath,
  known = new Map<string, string>(),
): string {
  // Windows would sign in there with the person's name and password, before anyone has allowed anything.
  if (isNetworkPath(path)) return path;
  const found = known.get(path) ?? lookUp(path, depth, rules, known);
  // Further down a chain of links, the search may have given up too early for others.
  if (depth === 0) known.set(path, found);
  return found;
}

function lookUp(path: string, depth: number, rules: PlatformPath, known: Map<string, string>): string {
  let isLink = false;
  try {
    // Most words of a command name nothing, which this tells fastest.
    const entry = lstatSync(path, { throwIfNoEntry: false });
    isLink = entry?.isSymbolicLink() ?? false;
    if (entry) return realpathSync.native(path);
  } catch {}
  const folder = rules.dirname(path);
  if (folder === path) return path;
  const realFolder = realPathOf(folder, depth, rules, known);
  // "join" would clean the whole path once more, for each of its parts.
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
