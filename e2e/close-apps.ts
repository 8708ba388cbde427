import { beforeEach } from 'vitest';
import { runningApps } from './app';

/**
 * Closes the applications that a test has started. Those that ran before stay open for the other tests of the file.
 * This is a setup file, because hooks in an imported module only run for the first test file that imports it.
 */
beforeEach(() => {
  const before = new Set(runningApps);
  return async () => {
    for (const app of [...runningApps].reverse()) if (!before.has(app)) await app.close();
  };
});
