import { defineConfig } from 'vitest/config';

export default defineConfig({
  resolve: { tsconfigPaths: true },
  test: {
    include: ['e2e/**/*.test.ts'],
    globalSetup: ['e2e/build-standin.ts'],
    testTimeout: 120_000,
    // One slow browser shouldn't hold up everybody's work; the summary names what needed a second try.
    retry: process.env.CI ? 1 : 0,
    hookTimeout: 60_000,
    // A busy machine takes its time.
    expect: { poll: { timeout: 20_000 } },
    // Each test file runs a browser of its own.
    maxWorkers: 4,
  },
});
