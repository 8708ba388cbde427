/*
 * Starts a native program, waits for its JSON answer and turns each kind of failure into a
 * `Refusal`. The platform is checked first, so a helper for another system is never started.
 */
import { helperPath } from '../helper-path';
import { IS_MAC, IS_WIN } from '../platform';
import { Refusal } from '../refusal';
import { helperFailure } from './helper-failures';
import { runProgram } from './programs';

export const ONLY_MAC = new Refusal('Nur auf macOS verfügbar.', 'Only available on macOS.');
const ONLY_WINDOWS = new Refusal('Nur unter Windows verfügbar.', 'Only available on Windows.');

const MAX_BYTES = 8 * 1024 * 1024;

/** Runs one of the application's native programs and returns the JSON value that it prints. */
export async function runHelper(
  name: 'os-input' | 'scan-elements' | 'screen-info' | 'os-helper',
  args: (string | number)[],
  timeoutMs = 15_000,
  input?: string,
): Promise<unknown> {
  if (name === 'os-helper' && !IS_WIN) throw ONLY_WINDOWS;
  if (name !== 'os-helper' && !IS_MAC) throw ONLY_MAC;
  const limits = { timeoutMs, maxBytes: MAX_BYTES };
  const { stdout, problem } = await runProgram(helperPath(name), args.map(String), limits, { input });
  const answer = parsed(stdout);
  const { error, of } = (answer ?? {}) as { error?: unknown; of?: unknown };
  // The helper's own error goes first, since it says more than the general problem of a failed
  // run.
  if (error) throw helperFailure(name, { error, of });
  if (problem) throw new Refusal(`${name}: ${problem.message}`, `${name}: ${problem.english}`);
  return answer;
}

function parsed(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    // Output that isn't JSON must not throw here, or it would hide the `problem` of the run.
    // Without a problem, the caller gets null.
    return null;
  }
}

/** Returns the time limit for a helper that types this text. */
export const typingMs = (text: string): number => 15_000 + 20 * text.length;
