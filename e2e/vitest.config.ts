import { availableParallelism } from 'node:os';
import { defineConfig } from 'vitest/config';

export default defineConfig({
  resolve: { tsconfigPaths: true },
  test: {
    include: ['e2e/**/*.test.ts'],
    globalSetup: ['e2e/build-standin.ts'],
    setupFiles: ['e2e/keep-evidence.ts', 'e2e/close-apps.ts'],
    // In this order, it still finds the application running.
    sequence: { hooks: 'list' },
    testTimeout: 120_000,
    // One slow browser shouldn't hold up everybody's work; `.ci/run` names at its end what needed a second try.
    retry: process.env.CI ? 1 : 0,
    hookTimeout: 120_000,
    // A busy machine takes its time.
    expect: { poll: { timeout: 20_000 } },
    // Each test starts an application of its own; the files share nothing but the code that does so.
    isolate: false,
    maxWorkers: Math.min(7, Math.max(2, availableParallelism())),
  },
});
