import { appendFileSync, mkdirSync, renameSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { app } from 'electron';

/** A file of dated lines in the logs folder that moves aside when full. A failure here disturbs nobody. */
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
