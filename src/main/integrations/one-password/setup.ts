import type { OnePasswordConnectResult, OnePasswordState, VaultRef } from '@shared/bolm-bridge';
import { within } from '../within';
import { appFound, SUPPORTED } from './app';
import { forgetClient, getClient } from './client';
import { classifyError } from './failures';
import { getState, isOwner, sayGoodbye, start, stop } from './link';
import { serial } from './serial';
import { cleanAccount, secretsFile } from './store';
import { accountVaults, cleanVaults } from './vaults';

/** The person looks for their phone, their glasses, their finger. */
const CONFIRM_MS = 90_000;

/** Lets the person choose among the vaults of an account. 1Password asks them to confirm. */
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
  // Else the agents of whoever set it up would get into this person's vaults.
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
  await sayGoodbye();
  start();
  return getState();
}

/** With the name of the account, which otherwise stays to be offered again. */
export function forgetLinkOf(userId: string): void {
  const owner = secretsFile().get('ownerUserId');
  if (owner && owner !== userId) return;
  void disconnectLink();
  secretsFile().set('account', '');
  secretsFile().set('ownerUserId', '');
}

/** The link is its owner's: whoever signs in now has to be known first. */
export function authChanged(): void {
  const file = secretsFile();
  // It shows the vaults of an account that 1Password opened for somebody else.
  forgetClient();
  // Set up, but the service has never said for whom. The next person must not inherit it.
  if (file.get('enabled') && !file.get('ownerUserId')) void disconnectLink();
  else {
    void stop();
    start();
  }
}
