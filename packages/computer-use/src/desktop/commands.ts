import { access } from 'node:fs/promises';
import { join } from 'node:path';
import { IS_MAC, IS_WIN } from '../platform';
import { missing } from '../refusal';
import { textOf } from '../values';
import { runProgram } from './programs';

const LIMITS = { timeoutMs: 30_000, maxBytes: 10 * 1024 * 1024 };
const MAX_TEXT = 50_000;

/** PowerShell would write in the console's old encoding, and its progress bars among the errors. */
const POWERSHELL_START =
  '[Console]::OutputEncoding = $OutputEncoding = [Text.UTF8Encoding]::new($false); ' +
  "$ProgressPreference = 'SilentlyContinue'";

interface CommandResult {
  stdout: string;
  stderr: string;
  exitCode: number;
  shell?: 'powershell';
}

/** A command that fails is a result too. */
export async function runCommand(command: unknown, cwd: string): Promise<CommandResult> {
  if (!textOf(command)) throw missing('command');
  // Else it would seem to be the shell that is missing.
  await access(cwd);
  const [shell, ...args] = shellFor(String(command));
  const { stdout, stderr, exitCode, problem } = await runProgram(shell, args, LIMITS, { cwd });
  // An exit code says enough of a command that has said something itself.
  const why = exitCode === null || !(stdout || stderr) ? problem?.message : '';
  return {
    stdout: shortened(stdout),
    stderr: [shortened(stderr), why].filter(Boolean).join('\n'),
    exitCode: exitCode ?? 1,
    ...(IS_WIN && { shell: 'powershell' }),
  };
}

function shellFor(command: string): [string, ...string[]] {
  if (!IS_WIN) return [process.env.SHELL || (IS_MAC ? '/bin/zsh' : '/bin/sh'), '-c', command];
  const options = ['-NoLogo', '-NoProfile', '-NonInteractive', '-ExecutionPolicy', 'Bypass'];
  const script = encodePowerShell(`${POWERSHELL_START}\n${command}`);
  return [powerShell(), ...options, '-EncodedCommand', script];
}

/** By its full path: Windows would first look for the name in the folder where the command runs. */
function powerShell(): string {
  const { SystemRoot } = process.env;
  return SystemRoot ? join(SystemRoot, 'System32/WindowsPowerShell/v1.0/powershell.exe') : 'powershell.exe';
}

/** No quoting rules apply to a command that travels like this. */
const encodePowerShell = (script: string): string => Buffer.from(script, 'utf16le').toString('base64');

const shortened = (text: string): string =>
  text.length > MAX_TEXT ? `${text.slice(0, MAX_TEXT)}\n… (gekürzt)` : text;
