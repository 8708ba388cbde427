import { resolve } from 'node:path';
import react from '@vitejs/plugin-react';
import { defineConfig } from 'electron-vite';
import { preloadSession } from './scripts/preload-session';
import { quietHover } from './scripts/quiet-hover';
import { windowKinds } from './src/shared/ipc/window-kinds';

const kinds = Object.values(windowKinds);
const bridges = kinds.map(({ bridge }) => [bridge, resolve(`src/bridges/${bridge}.ts`)]);
const pages = kinds.map(({ page }) => [page.replace('.html', ''), resolve('src/renderer', page)]);

export default defineConfig({
  main: {
    resolve: { tsconfigPaths: true },
    build: { outDir: 'out/main', lib: { entry: resolve('src/main/index.ts'), formats: ['es'] } },
  },
  preload: {
    resolve: { tsconfigPaths: true },
    build: {
      outDir: 'out/bridges',
      // A sandboxed bridge script can't require other files, so each one is bundled into a single file.
      externalizeDeps: false,
      isolatedEntries: true,
      rollupOptions: {
        input: Object.fromEntries(bridges),
        output: { format: 'cjs', entryFileNames: '[name].cjs' },
      },
    },
  },
  renderer: {
    root: 'src/renderer',
    plugins: [react(), preloadSession],
    css: { postcss: { plugins: [quietHover] } },
    resolve: { tsconfigPaths: true },
    build: {
      outDir: 'out/renderer',
      minify: true,
      rollupOptions: {
        input: Object.fromEntries(pages),
        // A single non-ASCII character doubles a file's size in memory and the time to decode it.
        output: { charset: 'ascii' },
      },
    },
  },
});
