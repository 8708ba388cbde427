import { handle } from '../ipc/door';

/** The link to 1Password is not there yet: the page is told that this computer doesn't support it. */
export function registerOnePasswordIPC(): void {
  handle('bolm:op-get', () => ({
    supported: false,
    appFound: false,
    enabled: false,
    account: '',
    vaults: [],
    linkId: '',
    deviceName: '',
    online: false,
    otherUser: false,
    lastCode: null,
  }));
}

export function onePasswordAuthChanged(): void {}
