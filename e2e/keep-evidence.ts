/*
 * Registers a hook that writes what each application in `runningApps` can still report to
 * `.tmp/e2e` when a test fails.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach } from 'vitest';
import { runningApps } from './app';

const FOLDER = '.tmp/e2e';

/** After a failed test, saves screenshots, the applications' output and the requests to the service. */
afterEach(async ({ task }) => {
  if (task.result?.state !== 'fail') return;
  mkdirSync(FOLDER, { recursive: true });
  // Turns a test's name into a usable file name: `a/b: c` becomes `a-b-c`.
  const name = `${task.file.name} ${task.name}`.replace(/[^\p{L}\p{N}]+/gu, '-').slice(0, 100);
  for (const [index, app] of [...runningApps].entries()) {
    const file = join(FOLDER, `${name}-${index + 1}`);
    const requests = app.service.requests.map(
      ({ at, method, path, status, ms }) => `${at} ${method} ${path} ${status} ${ms} ms`,
    );
    // Written before the screenshot, which may fail if the application no longer responds.
    writeFileSync(`${file}.txt`, [app.output(), ...requests].join('\n'));
    const page = await app.page().catch(() => null);
    await page?.screenshot({ path: `${file}.png`, timeout: 10_000 }).catch(() => {});
  }
});
