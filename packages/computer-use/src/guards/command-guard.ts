import { Refusal } from '../refusal';
import { commandWords } from './command-words';
import { NAME_BLOCKED_RE } from './deny-lists';
import type { GuardContext } from './guard-context';
import { checkSensitivePath, homeOf } from './path-guard';
import { isWindows, rulesOf } from './system-rules';

/** Each word that may be a path is looked up, and nothing else happens meanwhile. */
export const MAX_COMMAND = 50_000;
/** A command that goes ever deeper would take its time too. */
const MAX_ENTERED = 300;

const ENTERS = /^(?:cd|chdir|pushd|sl|set-location)$/i;

/**
 * Why a command names a place that no agent may touch, or null. It reads paths and a few telling words; what a
 * command does with variables, encodings or scripts stays for the person to judge.
 */
export function commandSensitiveReason(
  command: unknown,
  folder?: string | null,
  context: GuardContext = {},
): Refusal | null {
  if (typeof command !== 'string') return null;
  if (command.length > MAX_COMMAND)
    return new Refusal('Befehl ist zu lang, um ihn zu prüfen', 'the command is too long to be checked');
  const { commandRe, pathLike } = rulesOf(context);
  for (const re of commandRe) {
    const named = re.exec(command)?.[0].trim();
    if (named !== undefined)
      return new Refusal(
        `Befehl nennt einen geschützten Ort (${named})`,
        `the command names a protected place (${named})`,
      );
  }
  const home = homeOf(context);
  const start = folder || home;
  const judged = { ...context, realPaths: new Map<string, string>() };
  /** Where the command's own "cd"s have led by now. */
  let here = start;
  let seen = new Set<string>();
  let before = '';
  for (const word of commandWords(command, isWindows(context))) {
    const enters = ENTERS.test(before);
    before = word;
    const isPath =
      enters ||
      pathLike.test(word) ||
      (here !== start && word.includes('.')) ||
      NAME_BLOCKED_RE.some((re) => re.test(word.toLowerCase()));
    const step = enters ? `cd ${word}` : word;
    if (!isPath || seen.has(step)) continue;
    seen.add(step);
    let entered = here;
    for (const base of new Set([here, start, home])) {
      const found = lookUp(word, judged, base);
      if (found?.reason)
        return new Refusal(
          `Befehl nennt ${found.reason.message}`,
          `the command names ${found.reason.english}`,
        );
      if (enters && found && base === here) entered = found.resolved.lexical;
    }
    if (entered === here || entered.length > MAX_ENTERED) continue;
    here = entered;
    seen = new Set();
  }
  return null;
}

function lookUp(word: string, context: GuardContext, base: string) {
  try {
    return checkSensitivePath(word, context, base);
  } catch {
    return null;
  }
}
