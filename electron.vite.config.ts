import { resolve } from 'node:path';
import react from '@vitejs/plugin-react';
import { defineConfig } from 'electron-vite';

export default defineConfig({
  main: {
    resolve: { tsconfigPaths: true },
    build: { outDir: 'out/main', lib: { entry: resolve('src/main/index.ts'), formats: ['es'] } },
  },
  preload: {
    resolve: { tsconfigPaths: true },
    build: {
      outDir: 'out/bridges',
      // A sandboxed bridge can't require a file beside it: everything goes into one.
      externalizeDeps: false,
      rollupOptions: {
        input: { main: resolve('src/bridges/main.ts') },
        output: { format: 'cjs', entryFileNames: '[name].cjs', codeSplitting: false },
      },
    },
  },
  renderer: {
    root: 'src/renderer',
    plugins: [react()],
    resolve: { tsconfigPaths: true },
    build: {
      outDir: 'out/renderer',
      minify: true,
      rollupOptions: { input: { index: resolve('src/renderer/index.html') } },
    },
  },
});
