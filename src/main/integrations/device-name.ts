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

/** What the person calls this computer. */
export const deviceName = (): string => name || nameOfHost();

/** macOS knows a nicer name than that of the host, and tells it only to those who can wait. */
export async function lookUpDeviceName(): Promise<void> {
  if (process.platform !== 'darwin' || name) return;
  const asked = promisify(execFile)('/usr/sbin/scutil', ['--get', 'ComputerName'], { timeout: LOOKUP_MS });
  name = await asked.then(
    ({ stdout }) => stdout.trim().slice(0, LONGEST_NAME),
    () => '',
  );
}
