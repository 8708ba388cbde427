import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { type WindowKind, windowKinds } from '@shared/ipc/window-kinds';
import { app } from 'electron';
import { sameFile, sameOrigin } from './same-page';

/** Address of a development server; counts in runs from the sources only. */
const DEV_URL = app.isPackaged ? '' : (process.env.ZAVI_BOLM_DEV_URL ?? '');

/** The folder of the compiled code: application process, bridges and pages lie side by side in it. */
const DIST_DIR = join(import.meta.dirname, '..');

/** Pictures that come with the application, beside the compiled code. */
export const resourcePath = (name: string): string => join(DIST_DIR, '../resources', name);

export const bridgePath = (kind: WindowKind): string =>
  join(DIST_DIR, 'bridges', `${windowKinds[kind].bridge}.cjs`);

export function pageUrl(kind: WindowKind): string {
  const { page } = windowKinds[kind];
  if (!DEV_URL) return pathToFileURL(join(DIST_DIR, 'renderer', page)).href;
  return kind === 'main' ? DEV_URL : `${DEV_URL.replace(/\/+$/, '')}/${page}`;
}

/** Whether an address is that kind's own page; any other local or network file is not. */
export const isPageOf = (kind: WindowKind, address: string): boolean =>
  DEV_URL ? sameOrigin(address, DEV_URL) : sameFile(address, pageUrl(kind));
