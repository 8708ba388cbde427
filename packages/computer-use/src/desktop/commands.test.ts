/*
 * Runs real shell commands through `runCommand` and checks their output, the time limit and what
 * Stop ends. Stop is played by a variable `halted`, which `interruptible` gets through its first
 * function: null lets the command run, a refusal ends it. Commands write process ids or signs of
 * life into note files in new folders below `home`, and the tests poll these files and the process
 * list.
 */
import { execFileSync } from 'node:child_process';
import { existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, expect, test, vi } from 'vitest';
import { interruptible } from '../interruption';
import { inOneLanguage, type Refusal } from '../refusal';
import { runCommand } from './commands';

const home = process.env.BOLM_STANDIN_HOME ?? tmpdir();
const run = (command: string) => runCommand(command, home);
const STOPPED = inOneLanguage('Angehalten.');
// A test that fails halfway would otherwise leave its fake timers to the next one.
afterEach(() => void vi.useRealTimers());

const lives = (pid: number) => {
  try {
    // Signal 0 changes nothing in the process. It only asks whether it exists, and throws if it
    // doesn't.
    return process.kill(pid, 0);
  } catch {
    return false;
  }
};

// "Status 3" appears only if the command printed nothing. A killed command has no exit code, so it
// gets 1 and the reason below its own errors. Of the 60,000 characters, 50,000 remain, which are
// 25,000 lines of two characters.
test.each([
  ['echo hallo; echo oje >&2', { stdout: 'hallo\n', stderr: 'oje\n', exitCode: 0 }],
  ['exit 3', { stdout: '', stderr: 'Status 3', exitCode: 3 }],
  ['printf grün; exit 3', { stdout: 'grün', stderr: '', exitCode: 3 }],
  ['echo oje >&2; kill -9 $$', { stderr: 'oje\n\nBeendet durch SIGKILL', exitCode: 1 }],
  ['cat', { stdout: '', exitCode: 0 }],
  ['yes | head -c 60000', { stdout: `${'y\n'.repeat(25_000)}\n… (gekürzt)`, exitCode: 0 }],
  ['yes', { stderr: 'Zu viel Ausgabe', exitCode: 1 }],
])('"%s" returns its output and exit code', async (command, result) => {
  expect(await run(command)).toMatchObject(result);
});

test('the time limit ends everything that a command started', async () => {
  // `setImmediate` stays real, as the test needs it below.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const note = join(mkdtempSync(join(home, 'command-')), 'pid');
  const running = run(`echo los; sleep 60 & echo $! > ${note}; wait`);
  // The shell creates the note before it writes the number. An empty note gives 0, so the polling
  // goes on.
  const pid = await vi.waitUntil(() => existsSync(note) && Number(readFileSync(note)));
  // The command has printed its text before the note. This lets Node read it.
  await new Promise(setImmediate);
  // This is `timeoutMs` from the limits in `commands.ts`.
  vi.advanceTimersByTime(30_000);
  expect(await running).toEqual({ stdout: 'los\n', stderr: 'Zeitüberschreitung', exitCode: 1 });
  vi.useRealTimers();
  await vi.waitUntil(() => !lives(pid));
});

test('a process that a command leaves running continues, and the result does not wait for it', async () => {
  const folder = mkdtempSync(join(home, 'command-'));
  const [pause, note] = [join(folder, 'pause'), join(folder, 'note')];
  writeFileSync(pause, '');
  // The loop holds the process back until the test deletes `pause`, which is after the result has
  // arrived. It then writes to both outputs before the note, so the note also shows that these
  // writes didn't end it.
  const server = `(while [ -e ${pause} ]; do sleep 0.05; done; echo Anfrage; echo Anfrage >&2; echo bereit > ${note}) &`;
  expect(await run(`${server} echo gestartet`)).toEqual({ stdout: 'gestartet\n', stderr: '', exitCode: 0 });
  rmSync(pause);
  await vi.waitUntil(() => existsSync(note));
});

test('no command starts after Stop', async () => {
  const note = join(mkdtempSync(join(home, 'command-')), 'note');
  let halted: Refusal | null = null;
  const running = interruptible(
    () => halted,
    () => {
      // Stop comes before `runCommand` is even called, so `touch` must never run.
      halted = STOPPED;
      return run(`touch ${note}`);
    },
  );
  await expect(running).rejects.toThrow('Angehalten.');
  expect(existsSync(note)).toBe(false);
});

test('Stop ends a running command', async () => {
  let halted: Refusal | null = null;
  const running = interruptible(
    () => halted,
    () => run('sleep 60'),
  );
  halted = STOPPED;
  await expect(running).rejects.toThrow('Angehalten.');
});

// Each row cuts other ties by which `endAll` finds processes: the group, then also the parent,
// then the group and the mark in the environment.
test.each([
  ['in a session of its own', 'setsid'],
  ['without its parent', '(setsid setsid', '&)'],
  ['without its environment', 'env -i setsid --wait'],
])('Stop ends what a command started %s', async (_how, start, end = '') => {
  const note = join(mkdtempSync(join(home, 'command-')), 'pid');
  let halted: Refusal | null = null;
  // `exec` keeps the process id, so the note holds that of the inner `sleep`. The last `sleep 60`
  // keeps the command itself running when the start returns at once.
  const running = interruptible(
    () => halted,
    () => run(`${start} sh -c 'echo $$ > ${note}; exec sleep 60' ${end}; sleep 60`),
  );
  const pid = await vi.waitUntil(() => existsSync(note) && Number(readFileSync(note)));
  halted = STOPPED;
  await expect(running).rejects.toThrow('Angehalten.');
  await vi.waitUntil(() => !lives(pid));
});

test('Stop also ends processes that a command is just starting', async () => {
  // The test's own process id makes the command line distinct, so other sleeping processes aren't
  // counted.
  const sleep = `sleep 60.${process.pid}`;
  // The shell's own command line contains this text too, so a count of 0 means that the loop has
  // ended as well.
  const sleeping = () => execFileSync('ps', ['axww', '-o', 'command=']).toString().split(sleep).length - 1;
  let halted: Refusal | null = null;
  const running = interruptible(
    () => halted,
    () => run(`while :; do env -i setsid ${sleep} & sleep 0.002; done`),
  );
  await vi.waitUntil(() => sleeping() > 10);
  halted = STOPPED;
  await expect(running).rejects.toThrow('Angehalten.');
  await vi.waitUntil(() => sleeping() === 0);
});
