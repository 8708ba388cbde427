import { fileURLToPath } from 'node:url';
import { build } from 'vite';

const path = (name: string) => fileURLToPath(new URL(`../${name}`, import.meta.url));

/** Compiles the stand-in for Electron once, which saves a second at each start of the application. */
export default async function buildStandin(): Promise<void> {
  await build({
    configFile: false,
    logLevel: 'warn',
    root: path('standins/desktop'),
    build: {
      ssr: true,
      target: 'node20',
      minify: false,
      outDir: path('out/standin'),
      emptyOutDir: true,
      rollupOptions: {
        input: {
          boot: path('standins/desktop/src/boot.ts'),
          electron: path('standins/desktop/src/electron.ts'),
        },
        preserveEntrySignatures: 'strict',
        output: { entryFileNames: '[name].js' },
      },
    },
  });
  // Set only after the build has succeeded, so the variable never names a half-built file.
  process.env.BOLM_STANDIN_COMPILED = path('out/standin/boot.js');
}
