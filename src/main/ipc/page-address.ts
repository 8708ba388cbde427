import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { type WindowKind, windowKinds } from '@shared/ipc/window-kinds';
import { app } from 'electron';
import { sameFile, sameOrigin } from './same-page';

/** Address of a development server; the packaged application ignores it. */
const DEV_URL = app.isPackaged ? '' : (process.env.ZAVI_BOLM_DEV_URL ?? '');

/** The folder of the compiled code, with subfolders for the application process, the bridges and the pages. */
const DIST_DIR = join(import.meta.dirname, '..');

/** Returns the path of a picture that ships with the application. */
export const resourcePath = (name: string): string => join(DIST_DIR, '../resources', name);

export const bridgePath = (kind: WindowKind): string =>
  join(DIST_DIR, 'bridges', `${windowKinds[kind].bridge}.cjs`);

export function pageUrl(kind: WindowKind): string {
  const { page } = windowKinds[kind];
  if (!DEV_URL) return pathToFileURL(join(DIST_DIR, 'renderer', page)).href;
  return kind === 'main' ? DEV_URL : `${DEV_URL.replace(/\/+$/, '')}/${page}`;
}

/** Returns whether an address is the page of that kind of window. In development, only the origin is compared. */
export const isPageOf = (kind: WindowKind, address: string): boolean =>
  DEV_URL ? sameOrigin(address, DEV_URL) : sameFile(address, pageUrl(kind));
