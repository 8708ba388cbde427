import { access } from 'node:fs/promises';
import { join } from 'node:path';
import { IS_MAC, IS_WIN } from '../platform';
import { missing } from '../refusal';
import { textOf } from '../values';
import { runProgram } from './programs';

const LIMITS = { timeoutMs: 30_000, maxBytes: 10 * 1024 * 1024 };
const MAX_TEXT = 50_000;

/** Without this, PowerShell uses the console's old encoding and writes progress bars among the errors. */
const POWERSHELL_START =
  '[Console]::OutputEncoding = $OutputEncoding = [Text.UTF8Encoding]::new($false); ' +
  "$ProgressPreference = 'SilentlyContinue'";

interface CommandResult {
  stdout: string;
  stderr: string;
  exitCode: number;
  shell?: 'powershell';
}

/** Runs a shell command. If the command fails, that is part of the result, not an error. */
export async function runCommand(command: unknown, cwd: string): Promise<CommandResult> {
  if (!textOf(command)) throw missing('command');
  // If the folder is missing, fail here: starting the shell would report that the shell is missing.
  await access(cwd);
  const [shell, ...args] = shellFor(String(command));
  const { stdout, stderr, exitCode, problem } = await runProgram(shell, args, LIMITS, { cwd });
  // If the command has printed something, its exit code needs no further explanation.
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

/** Returns PowerShell's full path. Windows would look for a mere name in the command's working folder first. */
function powerShell(): string {
  const { SystemRoot } = process.env;
  return SystemRoot ? join(SystemRoot, 'System32/WindowsPowerShell/v1.0/powershell.exe') : 'powershell.exe';
}

/** Encodes a script for PowerShell's command line, so that it needs no quoting. */
const encodePowerShell = (script: string): string => Buffer.from(script, 'utf16le').toString('base64');

const shortened = (text: string): string =>
  text.length > MAX_TEXT ? `${text.slice(0, MAX_TEXT)}\n… (gekürzt)` : text;
