import { fileURLToPath } from 'node:url';
import { defineConfig } from 'vitest/config';

const standin = fileURLToPath(new URL('./standins/desktop/src/electron.ts', import.meta.url));

export default defineConfig({
  resolve: { tsconfigPaths: true, alias: { electron: standin } },
  test: {
    include: ['{src,packages,standins}/**/*.test.{ts,tsx}'],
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
  },
});
