import { existsSync } from 'node:fs';
import { app } from 'electron';
import { PLATFORM } from '../platform';
import { getPermissions } from '../policy/permissions';
import type { GuardContext } from './guard-context';
import {
  homeOf,
  inAllowedPlaces,
  inConfiguredBlock,
  type ResolvedPath,
  resolvePath,
  sensitiveReason,
} from './path-guard';
import { isNetworkPath } from './real-path';
import { rulesOf } from './system-rules';

export function guardContext(): GuardContext {
  try {
    return { platform: PLATFORM, extraBlocked: [app.getPath('userData')] };
  } catch {
    return { platform: PLATFORM, extraBlocked: [] };
  }
}

/** Why no agent may touch this path, or null. */
export function pathBlock(resolved: ResolvedPath): string | null {
  const context = guardContext();
  const reason = sensitiveReason(resolved, context);
  if (reason) return `Zugriff verweigert -- ${reason}: ${resolved.lexical}`;
  return inConfiguredBlock(resolved, getPermissions().blockedPaths, context)
    ? `Zugriff verweigert (geschützter Pfad): ${resolved.real}`
    : null;
}

/** Fails with a text for the agent when no agent may touch this path. */
export function guardPath(path: unknown): ResolvedPath {
  const resolved = resolvePath(path, guardContext());
  const block = pathBlock(resolved);
  if (block) throw new Error(block);
  return resolved;
}

/** Where the path leads now, which must be where it led when it was judged. */
export function sameTarget(path: unknown, approvedReal: string): string {
  const { real } = guardPath(path);
  if (real !== approvedReal)
    throw new Error(
      `Das Ziel hat sich seit der Freigabe geändert (${approvedReal} → ${real}) -- nichts getan.`,
    );
  return real;
}

/** Whether the person opened this place to agents for reading. */
export function isReadAllowedPlace(path: unknown): boolean {
  try {
    const context = guardContext();
    const resolved = resolvePath(path, context);
    return (
      !sensitiveReason(resolved, context) &&
      inAllowedPlaces(resolved, getPermissions().readAllowedPaths, context)
    );
  } catch {
    return false;
  }
}

/** Whether a text is the full path of something on this computer, and nothing else. */
export function isLocalPlace(text: string): boolean {
  const context = guardContext();
  const { paths, expandHome } = rulesOf(context);
  const path = expandHome(text, homeOf(context), context);
  // A blank in front would separate it from a command that already stands there.
  if (text !== text.trim() || !paths.isAbsolute(path)) return false;
  return !isNetworkPath(paths.resolve(path)) && existsSync(path);
}
