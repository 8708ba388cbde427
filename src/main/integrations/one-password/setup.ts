import type { OnePasswordConnectResult, OnePasswordState, VaultRef } from '@shared/bolm-bridge';
import { within } from '../within';
import { appFound, SUPPORTED } from './app';
import { forgetClient, getClient } from './client';
import { classifyError } from './failures';
import { getState, goOffline, isOwner, start, stop } from './link';
import { serial } from './serial';
import { cleanAccount, secretsFile } from './store';
import { accountVaults, cleanVaults } from './vaults';

/** Time for the person to unlock 1Password and confirm. */
const CONFIRM_MS = 90_000;

/** Returns the vaults of an account for the person to choose from. 1Password asks them to confirm. */
export async function connectAccount(name: string): Promise<OnePasswordConnectResult> {
  const account = cleanAccount(name);
  if (!account) return { ok: false, code: 'account_missing' };
  if (!SUPPORTED) return { ok: false, code: 'unsupported' };
  if (!appFound()) return { ok: false, code: 'app_missing' };
  return serial(async () => {
    try {
      const client = await within(CONFIRM_MS, getClient(account));
      return { ok: true, vaults: await within(CONFIRM_MS, accountVaults(client)) };
    } catch (error) {
      forgetClient();
      return { ok: false, code: classifyError(error) };
    }
  });
}

export function saveLink(choice: { account: string; vaults: VaultRef[] }): OnePasswordState {
  const vaults = cleanVaults(choice.vaults);
  if (vaults.length === 0) throw new Error('vaults');
  const file = secretsFile();
  // Otherwise, the agents of the person who set up the link could use this person's vaults.
  if (file.get('enabled') && file.get('ownerUserId') && !isOwner()) throw new Error('other_user');
  file.set('account', cleanAccount(choice.account));
  file.set('vaults', vaults);
  if (!file.get('enabled')) file.set('ownerUserId', '');
  file.set('enabled', true);
  start();
  return getState();
}

export async function disconnectLink(): Promise<OnePasswordState> {
  const file = secretsFile();
  file.set('enabled', false);
  file.set('vaults', []);
  forgetClient();
  await goOffline();
  start();
  return getState();
}

/** Disconnects the person's link and deletes the account name, which otherwise stays as a suggestion. */
export function forgetLinkOf(userId: string): void {
  const owner = secretsFile().get('ownerUserId');
  if (owner && owner !== userId) return;
  void disconnectLink();
  secretsFile().set('account', '');
  secretsFile().set('ownerUserId', '');
}

/** Reconnects after a sign-in or sign-out, because the link works only for the person who set it up. */
export function authChanged(): void {
  const file = secretsFile();
  // 1Password allowed this client to access the account for the previous person.
  forgetClient();
  // The link is set up, but the service hasn't confirmed for whom. The next person must not inherit it.
  if (file.get('enabled') && !file.get('ownerUserId')) void disconnectLink();
  else {
    void stop();
    start();
  }
}
