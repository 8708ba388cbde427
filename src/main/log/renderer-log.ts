/*
 * Turns each report from a page into one line and appends it to a log file, which is moved aside
 * once it has grown beyond 512,000 bytes; reports that yield no line are dropped.
 */
import { app } from 'electron';
import { listen } from '../ipc/door';
import { logFile } from './log-file';
import { rendererErrorLine } from './renderer-error-line';

const write = logFile('renderer.log', 512_000);

/** Writes the page's rendering failures to a file. */
export function registerRendererLog(): void {
  listen('bolm:renderer-error', (entry) => {
    const line = rendererErrorLine(entry, app.getVersion());
    if (line) write(line);
  });
}
