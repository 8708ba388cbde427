import { Refusal } from '../refusal';
import { commandParts, NEXT, OPTION, withPlainSigns } from './command-words';
import { NAME_BLOCKED_RE } from './deny-lists';
import type { GuardContext } from './guard-context';
import { checkSensitivePath, homeOf, protectedInside } from './path-guard';
import { isWindows, rulesOf } from './system-rules';

/** Longest command in characters. Looking up every word that may be a path blocks the application. */
export const MAX_COMMAND = 50_000;
/** Maximum number of path look-ups for one command. Only commands with many `cd`s need that many. */
const MOST_LOOK_UPS = 40_000;
/** Longest folder path in characters that a `cd` is followed to, so that ever deeper paths can't take too long. */
const MAX_ENTERED = 300;

const tooLong = () =>
  new Refusal('Befehl ist zu lang, um ihn zu prüfen', 'the command is too long to be checked');

const ENTERS = /^(?:cd|chdir|pushd|sl|(?:set|push)-location)$/i;

/**
 * Returns why a command names a place that no agent may touch, or null. Only paths and known patterns are checked.
 * The person has to judge what the command does with variables, encodings or scripts.
 */
export function commandSensitiveReason(
  command: unknown,
  folder?: string | null,
  context: GuardContext = {},
): Refusal | null {
  if (typeof command !== 'string') return null;
  if (command.length > MAX_COMMAND) return tooLong();
  const { commandRe, pathLike } = rulesOf(context);
  const plain = isWindows(context) ? withPlainSigns(command) : command;
  for (const re of commandRe) {
    const named = re.exec(plain)?.[0].trim();
    if (named !== undefined)
      return new Refusal(
        `Befehl nennt einen geschützten Ort (${named})`,
        `the command names a protected place (${named})`,
      );
  }
  const home = homeOf(context);
  const start = folder || home;
  const judged = { ...context, realPaths: new Map<string, string>() };
  /** The folder that the command's own "cd"s have led to so far. */
  let here = start;
  const entered = new Set<string>();
  /** Entered folders that contain protected places. The command may still be in one of them, or go back there. */
  const holders = new Set<string>();
  let seen = new Set<string>();
  let before = NEXT;
  let lookUps = 0;
  for (const word of commandParts(command, isWindows(context))) {
    const enters = ENTERS.test(before) || before === '-C';
    if (enters && OPTION.test(word)) continue;
    // A program may have the same name as the folder with its credentials, such as "gh".
    const isProgram = before === NEXT;
    before = word;
    const isPath =
      enters ||
      pathLike.test(word) ||
      (here !== start && word.includes('.')) ||
      (holders.size > 0 && !isProgram) ||
      NAME_BLOCKED_RE.some((re) => re.test(word.toLowerCase()));
    const step = enters ? `cd ${word}` : word;
    if (word === NEXT || !isPath || seen.has(step)) continue;
    seen.add(step);
    const from = here;
    for (const base of new Set([from, start, home, ...holders])) {
      if (++lookUps > MOST_LOOK_UPS) return tooLong();
      const found = lookUp(word, judged, base);
      if (found?.reason)
        return new Refusal(
          `Befehl nennt ${found.reason.message}`,
          `the command names ${found.reason.english}`,
        );
      if (!enters || !found) continue;
      const { lexical, real } = found.resolved;
      if (lexical.length > MAX_ENTERED) continue;
      if (base === from && lexical !== from) {
        here = lexical;
        seen = new Set();
      }
      if (entered.has(lexical)) continue;
      entered.add(lexical);
      if (protectedInside(real, judged)) holders.add(lexical);
    }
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
