import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { app } from 'electron';
import { sameFile, sameOrigin } from './address-rules';

/** Address of a development server; counts in runs from the sources only. */
const DEV_URL = app.isPackaged ? '' : (process.env.ZAVI_BOLM_DEV_URL ?? '');

/** The folder of the compiled code: application process, bridges and pages lie side by side in it. */
export const DIST_DIR = join(import.meta.dirname, '..');

export const mainPageUrl = (): string => DEV_URL || pathToFileURL(join(DIST_DIR, 'renderer/index.html')).href;

/** Whether an address is the main page itself; any other local or network file is not. */
export const isOwnPage = (address: string): boolean =>
  DEV_URL ? sameOrigin(address, DEV_URL) : sameFile(address, mainPageUrl());
