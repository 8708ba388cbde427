import { appendFileSync, mkdirSync, renameSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { app } from 'electron';
import { listen } from '../ipc/door';
import { rendererErrorLine } from './renderer-error-line';

const MOST_BYTES = 512_000;

/** Writes the page's rendering failures to a file. A failure here disturbs nobody. */
export function registerRendererLog(): void {
  listen('bolm:renderer-error', (entry) => {
    const line = rendererErrorLine(entry, app.getVersion());
    if (!line) return;
    try {
      const folder = app.getPath('logs');
      mkdirSync(folder, { recursive: true });
      const file = join(folder, 'renderer.log');
      moveAsideWhenFull(file);
      appendFileSync(file, `${new Date().toISOString()} ${line}\n`);
    } catch {}
  });
}

function moveAsideWhenFull(file: string): void {
  try {
    if (statSync(file).size > MOST_BYTES) renameSync(file, `${file}.1`);
  } catch {}
}
