import { fileURLToPath } from 'node:url';
import react from '@vitejs/plugin-react';
import { defineConfig } from 'vite';

/** `npm run gallery`: every component of the kit on one page, in an ordinary browser. */
export default defineConfig({
  root: fileURLToPath(new URL('../src/renderer', import.meta.url)),
  plugins: [react()],
  resolve: { tsconfigPaths: true },
  server: { open: '/gallery.html' },
});
