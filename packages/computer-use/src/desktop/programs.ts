import { type ChildProcess, spawn } from 'node:child_process';
import { interruption } from '../interruption';
import { IS_WIN } from '../platform';

interface Limits {
  timeoutMs: number;
  /** Of each of the two outputs. */
  maxBytes: number;
}

interface ProgramEnd {
  stdout: string;
  stderr: string;
  /** Null when the program didn't end by itself. */
  exitCode: number | null;
  /** What went wrong, or null. */
  problem: string | null;
}

/**
 * Runs a program, never through a shell. Whatever ends it early ends all that it has started as well. Fails only
 * when the agent's action is interrupted.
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
  if ([file, ...args, cwd, input].some((text) => text?.includes('\0')))
    throw new Error('Das Zeichen U+0000 ist nicht erlaubt.');
  // A group of its own, so that it can be ended as one; on Windows that would open a console.
  const child = spawn(file, args, { cwd, detached: !IS_WIN, windowsHide: true });
  const output = { stdout: [] as Buffer[], stderr: [] as Buffer[] };
  let cut: string | null = null;
  const end = (why: string) => {
    cut ??= why;
    killGroup(child);
    // Whoever left the group may still hold them open.
    child.stdout.destroy();
    child.stderr.destroy();
  };
  for (const name of ['stdout', 'stderr'] as const) {
    let size = 0;
    child[name].on('data', (bytes: Buffer) => {
      output[name].push(bytes.subarray(0, maxBytes - size));
      size += bytes.length;
      if (size > maxBytes) end('Zu viel Ausgabe');
    });
  }
  // It may end without reading.
  child.stdin.on('error', () => {}).end(input);

  const timer = setTimeout(() => end('Zeitüberschreitung'), timeoutMs);
  const stop = () => end('Angehalten');
  interrupted?.addEventListener('abort', stop);
  process.once('exit', stop);
  const ended = await new Promise<Pick<ProgramEnd, 'exitCode' | 'problem'>>((done) => {
    child.on('error', (error) => done({ exitCode: null, problem: error.message }));
    child.on('close', (code, signal) => {
      const problem = cut ?? (code === 0 ? null : signal ? `Beendet durch ${signal}` : `Status ${code}`);
      done({ exitCode: cut ? null : code, problem });
    });
  });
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

function killGroup({ pid }: ChildProcess): void {
  if (!pid) return;
  if (IS_WIN) {
    spawn('taskkill', ['/pid', `${pid}`, '/t', '/f'], { windowsHide: true, stdio: 'ignore' }).on(
      'error',
      () => {},
    );
    return;
  }
  try {
    process.kill(-pid, 'SIGKILL');
  } catch {
    // All of them have ended.
  }
}
