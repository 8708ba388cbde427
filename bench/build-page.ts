import { join } from 'node:path';
import { fileURLToPath, pathToFileURL } from 'node:url';
import react from '@vitejs/plugin-react';
import { build } from 'vite';

/** Builds a page in `pages` like the application's own pages, and returns its address. */
export async function buildPage(name: string): Promise<string> {
  const root = fileURLToPath(new URL(`./pages/${name}`, import.meta.url));
  const outDir = fileURLToPath(new URL(`../out/bench/${name}`, import.meta.url));
  await build({
    root,
    base: './',
    configFile: false,
    logLevel: 'warn',
    plugins: [react()],
    resolve: { tsconfigPaths: true },
    build: { outDir, emptyOutDir: true },
  });
  return pathToFileURL(join(outDir, 'index.html')).href;
}
