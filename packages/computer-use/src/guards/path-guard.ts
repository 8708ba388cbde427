import { homedir } from 'node:os';
import { missing, Refusal } from '../refusal';
import { NAME_BLOCKED_RE } from './deny-lists';
import type { GuardContext } from './guard-context';
import { within } from './path-keys';
import { hiddenDevice, realPathOf } from './real-path';
import { isWindows, rulesOf } from './system-rules';

export interface ResolvedPath {
  /** The absolute path, without following links. */
  lexical: string;
  /** The absolute path after following all links. Tools use this one. */
  real: string;
}

/** No system accepts longer paths. */
const MAX_PATH = 32_767;
/** Longest path without its "." and ".." parts. Looking up each part blocks the application. */
const MAX_PLAIN_PATH = 4096;

const invalidPath = () => new Refusal('Ungültiger Pfad', 'Invalid path');
const protectedPlace = (name: string) =>
  new Refusal(`geschützter Ort (${name})`, `protected place (${name})`);

export const homeOf = (context: GuardContext): string => context.home ?? homedir();

export function resolvePath(path: unknown, context: GuardContext = {}, base?: string): ResolvedPath {
  if (typeof path !== 'string' || !path.trim()) throw missing('path');
  if (path.includes('\0') || path.length > MAX_PATH) throw invalidPath();
  const { paths, expandHome } = rulesOf(context);
  const expanded = expandHome(path, homeOf(context), context);
  const lexical = base ? paths.resolve(base, expanded) : paths.resolve(expanded);
  if (lexical.length > MAX_PLAIN_PATH) throw invalidPath();
  return { lexical, real: realPath(lexical, context) };
}

const realPath = (path: string, context: GuardContext): string =>
  realPathOf(path, 0, rulesOf(context).paths, context.realPaths);

/** Returns all names under which a deny list may contain this place. */
function namesOf(path: string, context: GuardContext): string[] {
  const local = rulesOf(context).localPath(path, homeOf(context), context);
  return local ? [path, local, realPath(local, context)] : [path];
}

/** Returns why the deny lists cover a path, or null. They apply both to its name and to its real target. */
export function sensitiveReason(path: ResolvedPath, context: GuardContext = {}): Refusal | null {
  for (const name of new Set([path.real, path.lexical].flatMap((name) => namesOf(name, context)))) {
    const reason = reasonFor(name, context);
    if (reason) return reason;
  }
  return null;
}

export function checkSensitivePath(path: unknown, context: GuardContext = {}, base?: string) {
  const resolved = resolvePath(path, context, base);
  return { resolved, reason: sensitiveReason(resolved, context) };
}

/** Returns why the deny lists cover this absolute path, or null. */
function reasonFor(path: string, context: GuardContext): Refusal | null {
  const device = hiddenDevice(path);
  if (device) return protectedPlace(device);
  const rules = rulesOf(context);
  const key = rules.key(path);
  const name = key.split('/').find((segment) => segment && NAME_BLOCKED_RE.some((re) => re.test(segment)));
  if (name) return new Refusal(`geschützte Datei (${name})`, `protected file (${name})`);
  const absolute = rules.absBlocked(context).find(({ places }) => places.some((place) => within(key, place)));
  if (absolute) return protectedPlace(absolute.entry);
  if (bothForms(context.extraBlocked ?? [], context).some((own) => within(key, own)))
    return new Refusal('Daten der App Zavi Bolm', "Zavi Bolm's own data");

  for (const home of bothForms([homeOf(context)], context)) {
    if (key === home || !within(key, home)) continue;
    const rest = key.slice(home.endsWith('/') ? home.length : home.length + 1);
    const entry = rules.homeBlocked.find((blocked) => within(rest, blocked));
    if (entry) return protectedPlace(rules.shown(entry));
    if (rules.homeBlockedRe.some((re) => re.test(rest)))
      return protectedPlace(rules.shown(rest.split('/').slice(0, 3).join('/')));
  }
  return null;
}

/**
 * Returns why a folder can't be moved away, or null. Protected places in it would get new paths, which are on no list.
 */
export function protectedInside(real: string, context: GuardContext = {}): Refusal | null {
  const rules = rulesOf(context);
  const folders = namesOf(real, context).map(rules.key);
  const inHome = bothForms([homeOf(context)], context).flatMap((home) =>
    rules.homeBlocked.map((entry) => ({ place: `${home}/${entry}`, shown: rules.shown(entry) })),
  );
  const own = bothForms(context.extraBlocked ?? [], context).map((place) => ({ place, shown: place }));
  const found = [...inHome, ...own].find(({ place }) => folders.some((folder) => within(place, folder)));
  return found
    ? new Refusal(
        `darin liegt ein geschützter Ort (${found.shown})`,
        `it holds a protected place (${found.shown})`,
      )
    : null;
}

/** Returns the folders and their real targets, in the form in which paths are compared. */
function bothForms(folders: string[], context: GuardContext): string[] {
  const { paths, key } = rulesOf(context);
  return folders.flatMap((folder) => {
    const absolute = paths.resolve(folder);
    return [...new Set([key(absolute), key(realPath(absolute, context))])];
  });
}

const given = (folders: unknown[]): string[] =>
  folders.filter((folder): folder is string => typeof folder === 'string' && folder.trim() !== '');

export function inConfiguredBlock(
  path: ResolvedPath,
  blocked: unknown[],
  context: GuardContext = {},
): boolean {
  const { key } = rulesOf(context);
  // On macOS, "/private" is blocked but contains the shared folder for temporary files. Only the real target counts, so
  // a link in that folder gives no access to other places.
  const real = key(path.real);
  if (!isWindows(context) && (within(real, '/private/tmp') || within(real, '/tmp'))) return false;
  const places = bothForms(given(blocked), context);
  const names = [path.real, path.lexical].flatMap((name) => namesOf(name, context)).map(key);
  return names.some((name) => places.some((place) => within(name, place)));
}

export function inAllowedPlaces(path: ResolvedPath, allowed: unknown[], context: GuardContext = {}): boolean {
  const { key } = rulesOf(context);
  const real = key(path.real);
  return given(allowed).some((folder) => within(real, key(resolvePath(folder, context).real)));
}
