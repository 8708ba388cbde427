import { availableParallelism } from 'node:os';
import { defineConfig } from 'vitest/config';

export default defineConfig({
  resolve: { tsconfigPaths: true },
  test: {
    include: ['e2e/**/*.test.ts'],
    globalSetup: ['e2e/build-standin.ts'],
    setupFiles: ['e2e/keep-evidence.ts', 'e2e/close-apps.ts'],
    // Runs hooks in the order of the setup files, so that `keep-evidence.ts` still finds the applications running.
    sequence: { hooks: 'list' },
    // Enough for a busy machine, but a test that hangs still ends.
    testTimeout: 300_000,
    hookTimeout: 300_000,
    // One slow browser shouldn't fail the whole run. At its end, `.ci/run` lists the tests that needed a second try.
    retry: process.env.CI ? 1 : 0,
    // On a busy machine, pages react slowly.
    expect: { poll: { timeout: 20_000 } },
    // The test files need no isolation, because each of them starts its own applications.
    isolate: false,
    maxWorkers: Math.min(7, Math.max(2, availableParallelism())),
  },
});
