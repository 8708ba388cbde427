import { spawn } from 'node:child_process';
import { randomUUID } from 'node:crypto';
import { interruption } from '../interruption';
import { IS_WIN } from '../platform';
import { inOneLanguage, Refusal } from '../refusal';
import { killWithDescendants, MARK } from './kill-with-descendants';

export const NUL = new Refusal(
  'Das Zeichen U+0000 ist nicht erlaubt.',
  "The character U+0000 isn't allowed.",
);

/** How long reading the rest of a program's output may take after it has exited. */
const READ_MS = 300;

interface Limits {
  timeoutMs: number;
  /** Maximum size of standard output, and of standard error. A program that prints more is ended. */
  maxBytes: number;
}

interface ProgramEnd {
  stdout: string;
  stderr: string;
  /** Null when the program didn't end by itself. */
  exitCode: number | null;
  /** The error, or null. */
  problem: Refusal | null;
}

/**
 * Runs a program without a shell. If it has to be ended early, everything that it has started is ended too; if it ends
 * by itself, the processes that it leaves running continue. A failure is part of the result; an interruption throws.
 */
export async function runProgram(
  file: string,
  args: string[],
  { timeoutMs, maxBytes }: Limits,
  { cwd, input = '' }: { cwd?: string; input?: string } = {},
): Promise<ProgramEnd> {
  const interrupted = interruption.getStore()?.();
  interrupted?.throwIfAborted();
  // Node's own error would quote the text, which may be a password.
  if ([file, ...args, cwd, input].some((text) => text?.includes('\0'))) throw NUL;
  // `detached` gives the program its own process group, which can be killed as one. On Windows it would open a console.
  const mark = randomUUID();
  const env = { ...process.env, [MARK]: mark };
  const child = spawn(file, args, { cwd, env, detached: !IS_WIN, windowsHide: true });
  const output = { stdout: [] as Buffer[], stderr: [] as Buffer[] };
  let cut: Refusal | null = null;
  const end = (why: Refusal) => {
    if (cut) return;
    cut = why;
    if (child.pid) (IS_WIN ? endTree : killWithDescendants)(child.pid, mark);
    // Close the outputs from this side, because a process that is still alive may keep them open.
    child.stdout.destroy();
    child.stderr.destroy();
  };
  for (const name of ['stdout', 'stderr'] as const) {
    let size = 0;
    child[name].on('data', (bytes: Buffer) => {
      output[name].push(bytes.subarray(0, maxBytes - size));
      size += bytes.length;
      if (size > maxBytes) end(new Refusal('Zu viel Ausgabe', 'too much output'));
    });
  }
  // Ignore the error if the program ends without reading its input.
  child.stdin.on('error', () => {}).end(input);

  const timer = setTimeout(() => end(new Refusal('Zeitüberschreitung', 'timed out')), timeoutMs);
  const stop = () => end(new Refusal('Angehalten', 'stopped'));
  interrupted?.addEventListener('abort', stop);
  process.once('exit', stop);
  const ended = await new Promise<Pick<ProgramEnd, 'exitCode' | 'problem'>>((done) => {
    child.on('error', (error) => done({ exitCode: null, problem: inOneLanguage(error.message) }));
    const finish = (code: number | null, signal: string | null) => {
      const failure = signal
        ? new Refusal(`Beendet durch ${signal}`, `ended by ${signal}`)
        : inOneLanguage(`Status ${code}`);
      done({ exitCode: cut ? null : code, problem: cut ?? (code === 0 ? null : failure) });
    };
    child.on('close', finish);
    // Don't wait for `close`: processes that the program leaves running keep its outputs open.
    child.on('exit', (code, signal) => setTimeout(finish, READ_MS, code, signal));
  });
  // Keep reading: a process that still writes to an output without a reader would be killed.
  for (const name of ['stdout', 'stderr'] as const) child[name].removeAllListeners('data').resume();
  clearTimeout(timer);
  interrupted?.removeEventListener('abort', stop);
  process.off('exit', stop);
  interrupted?.throwIfAborted();
  return {
    stdout: Buffer.concat(output.stdout).toString(),
    stderr: Buffer.concat(output.stderr).toString(),
    ...ended,
  };
}

function endTree(pid: number): void {
  const options = { windowsHide: true, stdio: 'ignore' } as const;
  spawn('taskkill', ['/pid', `${pid}`, '/t', '/f'], options).on('error', () => {});
}
