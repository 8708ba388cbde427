import { existsSync } from 'node:fs';
import { homedir } from 'node:os';
import { join } from 'node:path';
import type { OnePasswordPlace } from '@shared/bolm-bridge';
import { ONE_PASSWORD_PAGES } from '@shared/one-password-pages';
import { shell } from 'electron';

export const SUPPORTED = process.platform === 'darwin' || process.platform === 'win32';

/** Returns the possible paths of the library through which other programs communicate with the 1Password app. */
function libraryPaths(): string[] {
  const home = homedir();
  if (process.platform === 'darwin') {
    const library = 'Applications/1Password.app/Contents/Frameworks/libop_sdk_ipc_client.dylib';
    return [`/${library}`, join(home, library)];
  }
  if (process.platform !== 'win32') return [];
  return [
    join(home, 'AppData/Local/1Password/op_sdk_ipc_client.dll'),
    'C:/Program Files/1Password/app/8/op_sdk_ipc_client.dll',
    'C:/Program Files (x86)/1Password/app/8/op_sdk_ipc_client.dll',
    join(home, 'AppData/Local/1Password/app/8/op_sdk_ipc_client.dll'),
  ];
}

export const appFound = (): boolean => SUPPORTED && libraryPaths().some((path) => existsSync(path));

const PLACES: Record<OnePasswordPlace, string> = {
  settings: 'onepassword://settings/developers',
  security: 'onepassword://settings/security',
  app: 'onepassword://',
  ...ONE_PASSWORD_PAGES,
};

/** Opens a view of the 1Password app or a page of its website. The main page sends only a name, never an address. */
export function openPlace(place: OnePasswordPlace | undefined): boolean {
  if (!place) return false;
  void shell.openExternal(PLACES[place]).catch(() => {});
  return true;
}
