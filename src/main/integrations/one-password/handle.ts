import type { VaultRef } from '@shared/bolm-bridge';
import type { Item, SecretClient } from './client';
import { classifyError, Refusal, type SecretCode } from './failures';
import { FIELDS, type FieldKind, pickNamed, pickValue } from './fields';
import { findItem, listItems, tagsOf, urlsOf } from './items';
import { plain, vaultSets } from './vaults';

type Params = Record<string, unknown>;

const isKind = (field: unknown): field is FieldKind => FIELDS.includes(field as FieldKind);

/** Refuses an item that is outside the request's own limits, which can be stricter than what the person allows. */
function checkRequire(require: unknown, item: Item, vault: VaultRef): void {
  if (typeof require !== 'object' || require === null) return;
  const { vaults, tag } = require as Params;
  const names = [vault.id, vault.title].map(plain);
  if (Array.isArray(vaults) && !vaults.map(plain).some((wanted) => wanted && names.includes(wanted)))
    throw new Refusal('vault_not_allowed');
  if (plain(tag) && !tagsOf(item).some((each) => plain(each) === plain(tag)))
    throw new Refusal('terminal_not_allowed');
}

async function resolveField(client: SecretClient, chosen: readonly VaultRef[], params: Params) {
  const { field, name, section, require } = params;
  if (field === 'named' ? !plain(name) : !isKind(field)) throw new Refusal('bad_request');
  const { item, vault } = await findItem(client, chosen, params.item);
  // Checked again after the search, because agents must never get a value from a vault that the person didn't choose.
  const allowed = chosen.some(({ id }) => id === vault.id) && (!item.vaultId || item.vaultId === vault.id);
  if (!allowed) throw new Refusal('vault_not_allowed');
  checkRequire(require, item, vault);
  const value = isKind(field) ? pickValue(item, field) : pickNamed(item, name, section);
  if (!value) throw new Refusal('field_missing');
  return {
    ok: true as const,
    value,
    item_id: item.id,
    item_title: item.title ?? '',
    urls: urlsOf(item),
    tags: tagsOf(item),
    vault_id: vault.id,
    vault_title: vault.title,
  };
}

const listVaults = async (client: SecretClient, chosen: readonly VaultRef[]) => ({
  ok: true as const,
  vaults: (await vaultSets(client, chosen)).visible,
});

const OPERATIONS = { vaults: listVaults, list: listItems, resolve: resolveField };
type Operation = keyof typeof OPERATIONS;
export const isOperation = (name: string): name is Operation => Object.hasOwn(OPERATIONS, name);

export const refused = (code: SecretCode) => ({ ok: false as const, code });

/** The answer before encryption. Only the one to `resolve` contains the value of a field. */
export type SecretOutcome = Awaited<ReturnType<(typeof OPERATIONS)[Operation]>> | ReturnType<typeof refused>;

/** Responds to one request. Only the chosen vaults are used, although the client can access all. Never rejects. */
export async function handle(
  client: SecretClient,
  chosen: readonly VaultRef[],
  operation: string,
  params: Params,
): Promise<SecretOutcome> {
  if (chosen.length === 0) return refused('not_connected');
  if (!isOperation(operation)) return refused('bad_request');
  try {
    return await OPERATIONS[operation](client, chosen, params);
  } catch (error) {
    return refused(classifyError(error));
  }
}
