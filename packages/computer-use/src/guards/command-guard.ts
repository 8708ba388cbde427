import { Refusal } from '../refusal';
import { commandParts, NEXT, OPTION } from './command-words';
import { NAME_BLOCKED_RE } from './deny-lists';
import type { GuardContext } from './guard-context';
import { checkSensitivePath, homeOf, protectedInside } from './path-guard';
import { isWindows, rulesOf } from './system-rules';

/** Each word that may be a path is looked up, and nothing else happens meanwhile. */
export const MAX_COMMAND = 50_000;
/** Only a command that goes from folder to folder has so many words to look up, each in all of them. */
const MOST_LOOK_UPS = 40_000;
/** A command that goes ever deeper would take its time too. */
const MAX_ENTERED = 300;

const tooLong = () =>
  new Refusal('Befehl ist zu lang, um ihn zu prüfen', 'the command is too long to be checked');

const ENTERS = /^(?:cd|chdir|pushd|sl|(?:set|push)-location)$/i;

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
  if (command.length > MAX_COMMAND) return tooLong();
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
  const entered = new Set<string>();
  /** Those of them with protected places inside: it may be there again, or still. */
  const holders = new Set<string>();
  let seen = new Set<string>();
  let before = NEXT;
  let lookUps = 0;
  for (const word of commandParts(command, isWindows(context))) {
    const enters = ENTERS.test(before) || before === '-C';
    if (enters && OPTION.test(word)) continue;
    // Programs are called like folders with their passwords: "gh".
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
