import { appendFileSync, mkdirSync, renameSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { app } from 'electron';

/** Returns a function that appends lines to a log file, which is renamed when full. Errors are ignored. */
export const logFile = (name: string, mostBytes: number) => (line: string) => {
  try {
    const folder = app.getPath('logs');
    mkdirSync(folder, { recursive: true });
    const file = join(folder, name);
    moveAsideWhenFull(file, mostBytes);
    appendFileSync(file, `${new Date().toISOString()} ${line}\n`);
  } catch {}
};

function moveAsideWhenFull(file: string, mostBytes: number): void {
  try {
    if (statSync(file).size > mostBytes) renameSync(file, `${file}.1`);
  } catch {}
}
