/**
 * `npm run installer` builds this system's installer into `dist`, with the files in which installed applications look
 * for updates. `npm run installer -- --store` builds the package for the Windows Store.
 */
import { fileURLToPath } from 'node:url';
import { build } from 'electron-builder';
import { installerConfig } from './installer/config';

const setting = (name: string): string => {
  const value = process.env[name];
  if (!value) throw new Error(`${name} is missing. See "Installers" in the README.`);
  return value;
};

const root = fileURLToPath(new URL('..', import.meta.url));
const store = process.argv.includes('--store')
  ? { identity: setting('ZAVI_BOLM_STORE_IDENTITY'), publisher: setting('ZAVI_BOLM_STORE_PUBLISHER') }
  : undefined;
const config = installerConfig({
  platform: process.platform,
  root,
  updateUrl: setting('ZAVI_BOLM_UPDATE_URL'),
  store,
});
await build({ projectDir: root, config, publish: 'never' });
