import { beforeEach } from 'vitest';
import { runningApps } from './app';

/**
 * Closes the applications that a test has started. All tests of a file share those that ran before.
 * This is a setup file because hooks in a module that test files share run for the first of them only.
 */
beforeEach(() => {
  const before = new Set(runningApps);
  return async () => {
    for (const app of [...runningApps].reverse()) if (!before.has(app)) await app.close();
  };
});
