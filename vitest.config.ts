import { fileURLToPath } from 'node:url';
import { defineConfig } from 'vitest/config';

const standin = fileURLToPath(new URL('./standins/desktop/src/electron.ts', import.meta.url));

export default defineConfig({
  resolve: { tsconfigPaths: true, alias: { electron: standin } },
  test: {
    setupFiles: ['./standins/desktop/src/test-home.ts'],
    restoreMocks: true,
    // A busy machine takes its time; a test that hangs still ends.
    testTimeout: 30_000,
    hookTimeout: 30_000,
    projects: [
      {
        extends: true,
        test: {
          // By name it comes first, and with it the test that takes longest.
          name: 'application',
          include: ['{src/{main,bridges,shared},packages/computer-use,standins}/**/*.test.ts'],
        },
      },
      {
        extends: true,
        test: {
          name: 'pages',
          // They ask for a DOM with `// @vitest-environment happy-dom` on their first line.
          include: ['{src/renderer,packages/bolm-ui}/**/*.test.{ts,tsx}'],
          setupFiles: [
            './standins/desktop/src/test-patience.ts',
            './src/renderer/src/lib/texts/provide-all.ts',
          ],
          // Each file has a world of its own here too, but the process doesn't start anew: a third of the work.
          pool: 'vmForks',
        },
      },
    ],
  },
});
