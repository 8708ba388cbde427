import { handle } from '../ipc/door';
import { runAtQuit } from '../quit/run-at-quit';
import { onReadLate } from '../settings/settings-file';
import { openPlace } from './one-password/app';
import { getState, goOffline, start } from './one-password/link';
import { authChanged, connectAccount, disconnectLink, saveLink } from './one-password/setup';

/** Lets agents use logins from the 1Password app on this computer, but only from the vaults that the person chose. */
export function registerOnePasswordIPC(): void {
  handle('bolm:op-get', getState);
  handle('bolm:op-connect', connectAccount);
  handle('bolm:op-save', saveLink);
  handle('bolm:op-disconnect', disconnectLink);
  handle('bolm:op-open', openPlace);
  runAtQuit(() => (getState().online ? goOffline() : undefined));
  onReadLate(start);
  start();
}

export const onePasswordAuthChanged = authChanged;
