import { availableParallelism } from 'node:os';
import { fileURLToPath } from 'node:url';
import { defineConfig } from 'vitest/config';

const standin = fileURLToPath(new URL('./standins/desktop/src/electron.ts', import.meta.url));

export default defineConfig({
  resolve: { tsconfigPaths: true, alias: { electron: standin } },
  test: {
    // Page tests ask for a DOM with `// @vitest-environment happy-dom` on their first line.
    environment: 'node',
    setupFiles: [
      './standins/desktop/src/test-home.ts',
      './standins/desktop/src/test-patience.ts',
      './src/renderer/src/lib/texts/provide-all.ts',
    ],
    restoreMocks: true,
    // A single worker, as on a computer with two cores, would give all pages one world.
    maxWorkers: Math.max(2, availableParallelism() - 1),
    // A busy machine takes its time; a test that hangs still ends.
    testTimeout: 30_000,
    hookTimeout: 30_000,
    // They start in the order of their names: what takes longest is among the first.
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
        // Each file still has a world of its own, but no new process, which costs pages more than their tests. Errors
        // that Node itself makes are no `Error` there.
        test: {
          name: 'pages',
          include: ['{src/renderer,packages/bolm-ui}/**/*.test.{ts,tsx}'],
          pool: 'vmForks',
        },
      },
    ],
  },
});
