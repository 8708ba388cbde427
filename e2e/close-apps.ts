import { beforeEach } from 'vitest';
import { runningApps } from './app';

/** Closes what a test has started. Applications that ran before belong to its whole file. */
beforeEach(() => {
  const before = new Set(runningApps);
  return async () => {
    for (const app of [...runningApps].reverse()) if (!before.has(app)) await app.close();
  };
});
