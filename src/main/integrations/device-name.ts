import { execFile } from 'node:child_process';
import { hostname } from 'node:os';
import { promisify } from 'node:util';

const LOOKUP_MS = 2000;
const LONGEST_NAME = 80;

function nameOfHost(): string {
  if (process.platform === 'win32') return hostname().trim() || 'PC';
  return hostname().split('.')[0]?.replaceAll('-', ' ').trim() || 'Mac';
}

let name = '';

/** Returns the name by which the person knows this computer. */
export const deviceName = (): string => name || nameOfHost();

/** On macOS, looks up the name that the person gave this computer, which is more readable than its host name. */
export async function lookUpDeviceName(): Promise<void> {
  if (process.platform !== 'darwin' || name) return;
  const asked = promisify(execFile)('/usr/sbin/scutil', ['--get', 'ComputerName'], { timeout: LOOKUP_MS });
  name = await asked.then(
    ({ stdout }) => stdout.trim().slice(0, LONGEST_NAME),
    () => '',
  );
}
