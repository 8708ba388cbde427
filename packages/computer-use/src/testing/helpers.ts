import {
  mkdtempSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';

const standin = resolve('standins/helpers/helper.sh');
const programs = [
  'osascript',
  'open',
  'powershell.exe',
  'os-input',
  'scan-elements',
  'screen-info',
  'native-access',
  'os-helper.exe',
];

interface Call {
  program: string;
  args: string[];
  input: string;
}

/** Replaces system programs and native helpers with links to one script, which records how they are called. */
export function standinHelpers() {
  const folder = mkdtempSync(join(process.env.BOLM_STANDIN_HOME ?? tmpdir(), 'helpers-'));
  const calls = join(folder, 'calls');
  for (const program of programs) symlinkSync(standin, join(folder, program));
  process.env.PATH = `${folder}:${process.env.PATH}`;

  function reset(): void {
    for (const name of readdirSync(folder)) if (name.endsWith('.json')) rmSync(join(folder, name));
    writeFileSync(calls, '');
  }
  reset();

  return {
    folder,
    reset,
    /** Sets what a program prints when it is called with this first argument. */
    answer: (program: string, argument: string, answer: unknown) => {
      const file = join(folder, `${program} ${argument}.json`);
      writeFileSync(`${file}.new`, typeof answer === 'string' ? answer : JSON.stringify(answer));
      // A running program must not read half an answer.
      renameSync(`${file}.new`, file);
    },
    calls: (): Call[] =>
      readFileSync(calls, 'utf8')
        .split('\x1e')
        .slice(1)
        .map((call) => {
          const [program = '', ...args] = call.split('\x1f');
          return { program, input: args.pop() ?? '', args };
        }),
  };
}
