import { existsSync } from 'node:fs';
import { app } from 'electron';
import { PLATFORM } from '../platform';
import { getPermissions } from '../policy/permissions';
import { Refusal } from '../refusal';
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

/** Returns why no agent may touch this path, or null. */
export function pathBlock(resolved: ResolvedPath): Refusal | null {
  const context = guardContext();
  const reason = sensitiveReason(resolved, context);
  const { lexical, real } = resolved;
  if (reason)
    return new Refusal(
      `Zugriff verweigert -- ${reason.message}: ${lexical}`,
      `${reason.english}: ${lexical}`,
    );
  return inConfiguredBlock(resolved, getPermissions().blockedPaths, context)
    ? new Refusal(`Zugriff verweigert (geschützter Pfad): ${real}`, `protected path: ${real}`)
    : null;
}

/** Resolves a path. Throws if no agent may touch it. */
export function guardPath(path: unknown): ResolvedPath {
  const resolved = resolvePath(path, guardContext());
  const block = pathBlock(resolved);
  if (block) throw block;
  return resolved;
}

/** Returns the path's real target. Throws if it has changed since it was approved. */
export function sameTarget(path: unknown, approvedReal: string): string {
  const { real } = guardPath(path);
  if (real !== approvedReal)
    throw new Refusal(
      `Das Ziel hat sich seit der Freigabe geändert (${approvedReal} → ${real}) -- nichts getan.`,
      `The place has changed since it was approved (${approvedReal} → ${real}).`,
    );
  return real;
}

/** Whether the person has opened this place to agents for reading. */
export function isReadAllowedPlace(resolved: ResolvedPath): boolean {
  try {
    const context = guardContext();
    return (
      !sensitiveReason(resolved, context) &&
      inAllowedPlaces(resolved, getPermissions().readAllowedPaths, context)
    );
  } catch {
    return false;
  }
}

/** Whether a text is exactly the absolute path of an existing file or folder on this computer. */
export function isLocalPlace(text: string): boolean {
  const context = guardContext();
  const { paths, expandHome } = rulesOf(context);
  const path = expandHome(text, homeOf(context), context);
  // With a leading space, the text could become an argument of a command that was typed before it.
  if (text !== text.trim() || !paths.isAbsolute(path)) return false;
  return !isNetworkPath(paths.resolve(path)) && existsSync(path);
}
