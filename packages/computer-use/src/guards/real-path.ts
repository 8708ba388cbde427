import { readlinkSync, realpathSync } from 'node:fs';
import nodePath, { type PlatformPath } from 'node:path';

const MAX_LINKS = 32;

/** Another computer's, as Windows writes it: "\\server\share", also behind a device prefix. */
export const isNetworkPath = (path: string): boolean => /^\\\\(?![?.]\\(?!unc\\))/i.test(path);

/**
 * The path with every link followed, also where nothing exists yet: writing through a link whose target is missing
 * would create that target, so the target is what gets judged.
 */
export function realPathOf(path: string, depth = 0, rules: PlatformPath = nodePath): string {
  // Windows would sign in there with the person's name and password, before anyone has allowed anything.
  if (isNetworkPath(path)) return path;
  try {
    return realpathSync.native(path);
  } catch {}
  const folder = rules.dirname(path);
  if (folder === path) return path;
  const realFolder = realPathOf(folder, depth, rules);
  const missing = rules.join(realFolder, rules.basename(path));
  if (depth >= MAX_LINKS) return missing;
  let target: string;
  try {
    target = readlinkSync(missing);
  } catch {
    return missing;
  }
  return realPathOf(rules.resolve(realFolder, target), depth + 1, rules);
}
