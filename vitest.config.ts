import { availableParallelism } from 'node:os';
import { fileURLToPath } from 'node:url';
import { defineConfig } from 'vitest/config';

const standin = fileURLToPath(new URL('./standins/desktop/src/electron.ts', import.meta.url));

export default defineConfig({
  resolve: { tsconfigPaths: true, alias: { electron: standin } },
  test: {
    // Tests that need a DOM request it with `// @vitest-environment happy-dom` on their first line.
    environment: 'node',
    setupFiles: [
      './standins/desktop/src/test-home.ts',
      './standins/desktop/src/test-patience.ts',
      './src/renderer/src/lib/texts/provide-all.ts',
    ],
    restoreMocks: true,
    // At least two: with a single worker, all page tests would share one global environment.
    maxWorkers: Math.max(2, availableParallelism() - 1),
    // Enough for a busy machine, but a test that hangs still ends.
    testTimeout: 120_000,
    hookTimeout: 120_000,
    expect: { poll: { timeout: 30_000 } },
    // The projects start in the order of their names, so the slowest tests are among the first.
    projects: [
      {
        extends: true,
        test: {
          name: 'application',
          include: ['{src/{main,bridges,shared},packages/computer-use,standins}/**/*.test.ts'],
        },
      },
      {
        extends: true,
        // Each file gets its own global environment, but no new process: starting one takes longer than the tests.
        // In this environment, errors that Node itself throws are not instances of `Error`.
        test: {
          name: 'pages',
          include: ['{src/renderer,packages/bolm-ui}/**/*.test.{ts,tsx}'],
          pool: 'vmForks',
        },
      },
    ],
  },
});
