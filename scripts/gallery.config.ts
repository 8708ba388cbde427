import { spawnSync } from 'node:child_process';
import { fileURLToPath } from 'node:url';
import react from '@vitejs/plugin-react';
import { defineConfig } from 'vite';

const hasBrowser = process.platform !== 'linux' || spawnSync('xdg-open', ['--version']).status === 0;

/** `npm run gallery` shows every component of the UI kit on one page, in an ordinary browser. */
export default defineConfig({
  root: fileURLToPath(new URL('../src/renderer', import.meta.url)),
  plugins: [
    react(),
    {
      name: 'gallery-first',
      configureServer: ({ middlewares }) =>
        void middlewares.use((request, _answer, next) => {
          request.url = request.url?.replace(/^\/(?=\?|$)/, '/gallery.html');
          next();
        }),
    },
  ],
  resolve: { tsconfigPaths: true },
  server: { open: hasBrowser },
});
