/*
 * Chooses the browser program: `CHROMIUM_PATH` first, then the folders in `PATH`, then the usual
 * places of installation, and the bundled one last.
 */
import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';
import type { ChromiumProgram } from './chromium-bundled';

const namesOnPath = [
  'chromium',
  'chromium-browser',
  'google-chrome-stable',
  'google-chrome',
  'chrome',
  'msedge',
];
const fixedPlaces = [
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  '/Applications/Chromium.app/Contents/MacOS/Chromium',
  'C:\\Program Files\\Google\\Chrome\\Application\\chrome.exe',
  'C:\\Program Files (x86)\\Google\\Chrome\\Application\\chrome.exe',
  'C:\\Program Files (x86)\\Microsoft\\Edge\\Application\\msedge.exe',
];

/** Finds an installed Chromium, or unpacks the one in the npm package, which needs no installation. */
export async function findChromium(): Promise<ChromiumProgram> {
  const configured = process.env.CHROMIUM_PATH;
  if (configured) {
    // Fails instead of searching on, so a mistyped path doesn't silently start another browser.
    if (!existsSync(configured)) throw new Error(`CHROMIUM_PATH names no file: ${configured}`);
    return { path: configured, headlessOnly: false, args: [], env: {} };
  }
  const suffix = process.platform === 'win32' ? '.exe' : '';
  // Folders count before names: every name is tried in the first folder before the second folder
  // is searched.
  const onPath = (process.env.PATH ?? '')
    .split(delimiter)
    .flatMap((folder) => namesOnPath.map((name) => join(folder, name + suffix)));
  const installed = [...onPath, ...fixedPlaces].find((path) => existsSync(path));
  if (installed) return { path: installed, headlessOnly: false, args: [], env: {} };
  if (process.platform !== 'linux' || process.arch !== 'x64') {
    throw new Error('No Chromium found. Install Chrome or Chromium, or set CHROMIUM_PATH.');
  }
  // Imported only here, so a machine with an installed browser doesn't load the unpacking code.
  const { unpackBundledChromium } = await import('./chromium-bundled');
  return unpackBundledChromium();
}
