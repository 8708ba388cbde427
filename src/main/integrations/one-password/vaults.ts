import type { AccountVault, VaultRef } from '@shared/bolm-bridge';
import type { SecretClient } from './client';
import { Refusal } from './failures';

const MAX_VAULTS = 20;
const LONGEST = { id: 64, title: 120 };

/** Reads the chosen vaults from stored or received data, and drops invalid ones. */
export function cleanVaults(raw: unknown): VaultRef[] {
  const vaults = new Map<string, VaultRef>();
  for (const entry of Array.isArray(raw) ? raw : []) {
    const id = typeof entry?.id === 'string' ? entry.id.trim() : '';
    if (!id || id.length > LONGEST.id || vaults.has(id)) continue;
    vaults.set(id, { id, title: String(entry.title ?? '').slice(0, LONGEST.title) });
    if (vaults.size === MAX_VAULTS) break;
  }
  return [...vaults.values()];
}

/** Returns all vaults of the account, for the person to choose from. */
export async function accountVaults(client: SecretClient): Promise<AccountVault[]> {
  const vaults = await client.vaults.list();
  return vaults.map(({ id, title, activeItemCount: items }) => ({
    id,
    title: title ?? '',
    ...(typeof items === 'number' && { items }),
  }));
}

interface VaultSets {
  all: VaultRef[];
  /** The vaults that agents may use. */
  visible: VaultRef[];
}

export async function vaultSets(client: SecretClient, chosen: readonly VaultRef[]): Promise<VaultSets> {
  const all = (await client.vaults.list()).map(({ id, title }) => ({ id, title: title ?? '' }));
  return { all, visible: all.filter(({ id }) => chosen.some((vault) => vault.id === id)) };
}

export const plain = (text: unknown): string => (typeof text === 'string' ? text.trim().toLowerCase() : '');

/** Returns the vaults with this id or title that agents may use, or all of these if none is given. */
export function matchVault({ all, visible }: VaultSets, reference: unknown): VaultRef[] {
  const wanted = plain(reference);
  if (!wanted) return visible;
  const fits = ({ id, title }: VaultRef) => id.toLowerCase() === wanted || title.toLowerCase() === wanted;
  const found = visible.filter(fits);
  if (found.length > 0) return found;
  throw new Refusal(all.some(fits) ? 'vault_not_allowed' : 'not_found');
}
