/*
 * Starts the lifecycle fixture in two real Node processes and checks what each prints and its exit
 * code. The first must already have printed its word when the second starts, so the test awaits
 * `started` before the second run. The second ends by itself with code 3, and the first ends with
 * 0 after its quit events.
 */
import { spawn } from 'node:child_process';
import { fileURLToPath } from 'node:url';
import { expect, test } from 'vitest';

const here = (path: string) => fileURLToPath(new URL(path, import.meta.url));

function run(word: string) {
  const args = [
    '--import',
    import.meta.resolve('tsx'),
    '--import',
    here('./boot.ts'),
    here('../fixtures/lifecycle.mjs'),
    word,
  ];
  const child = spawn(process.execPath, args, {
    env: { ...process.env, VITEST: '', BOLM_STANDIN_DISPLAY: 'headless' },
  });
  let output = '';
  const lines = () => output.trim().split('\n');
  const ended = new Promise<number | null>((done) => child.once('exit', done));
  const started = new Promise<void>((done) => {
    child.stdout.setEncoding('utf8').on('data', (text: string) => {
      output += text;
      // Output arrives in chunks that can split a line, so the whole text so far is searched.
      if (/^(first|second)$/m.test(output)) done();
    });
  });
  child.stderr.pipe(process.stderr);
  return { ended, started, lines };
}

test('a second process passes its arguments to the first, and quitting emits its events in order', async () => {
  const first = run('one');
  await first.started;
  const second = run('two');
  expect(await second.ended).toBe(3);
  expect(second.lines()).toEqual(['second']);
  expect(await first.ended).toBe(0);
  // The window refuses to close once, which cancels the first attempt to quit.
  expect(first.lines()).toEqual([
    'first',
    'heard two two',
    'before-quit',
    'close',
    'before-quit',
    'close',
    'closed',
    'will-quit',
    'quit',
  ]);
});
