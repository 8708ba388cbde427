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
    // A busy machine takes its time; a test that hangs still ends.
    testTimeout: 30_000,
    hookTimeout: 30_000,
    // They start in the order of their names: what takes longest is among the first.
    projects: [
      { extends: true, test: { name: 'rules', include: ['{src,packages,standins}/**/*.test.ts'] } },
      {
        extends: true,
        // Each file still has a world of its own, but no new process, which costs views more than their tests.
        // Errors of Node itself are no `Error` there: what meets them is tested among the rules.
        test: { name: 'views', include: ['{src,packages}/**/*.test.tsx'], pool: 'vmForks' },
      },
    ],
  },
});
