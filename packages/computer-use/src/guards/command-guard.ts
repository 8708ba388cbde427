import { Refusal } from '../refusal';
import { commandWords } from './command-words';
import { NAME_BLOCKED_RE } from './deny-lists';
import type { GuardContext } from './guard-context';
import { checkSensitivePath, homeOf } from './path-guard';
import { isWindows, rulesOf } from './system-rules';

/** Each word that may be a path is looked up, and nothing else happens meanwhile. */
export const MAX_COMMAND = 50_000;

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
  const words = new Set(commandWords(command, isWindows(context)));
  const judged = { ...context, realPaths: new Map<string, string>() };
  for (const word of words) {
    if (!pathLike.test(word) && !NAME_BLOCKED_RE.some((re) => re.test(word.toLowerCase()))) continue;
    for (const base of new Set([folder || home, home])) {
      const reason = reasonOf(word, judged, base);
      if (reason) return new Refusal(`Befehl nennt ${reason.message}`, `the command names ${reason.english}`);
    }
  }
  return null;
}

function reasonOf(word: string, context: GuardContext, base: string): Refusal | null {
  try {
    return checkSensitivePath(word, context, base).reason;
  } catch {
    return null;
  }
}
