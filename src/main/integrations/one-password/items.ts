/*
 * Answers which items an agent may see and which single item a request means. Both paths first
 * narrow the chosen vaults with vaultSets and matchVault, then read the active items of one vault
 * after another. A listing reduces items to descriptions without field values, while findItem
 * returns the complete item with its vault, and resolveField in handle.ts checks that pair before
 * it picks a value.
 */
import type { VaultRef } from '@shared/bolm-bridge';
import type { Item, ItemOverview, SecretClient } from './client';
import { Refusal } from './failures';
import { pickField } from './fields';
import { matchVault, plain, vaultSets } from './vaults';

/**
 * Applies to the whole listing, not to each vault.
 */
const MAX_ITEMS = 50;
/** The tag of items that agents may use in their terminal. */
const TERMINAL_TAG = 'zavi-terminal';
/**
 * findItem uses this filter too, so an archived item can't be found even by its id.
 */
const ACTIVE_ONLY = { type: 'ByState' as const, content: { active: true, archived: false } };
const ITEM_ID_RE = /^[a-z0-9]{26}$/;

const filled = (texts: readonly unknown[] = []): string[] =>
  texts.flatMap((text) => (typeof text === 'string' && text.trim()) || []);

export const tagsOf = (item: Item): string[] => filled(item.tags);
export const urlsOf = (item: ItemOverview): string[] => filled(item.websites?.map(({ url }) => url));

export function originOf(text: string): string | null {
  const address = text.trim();
  // Only "://" counts as the end of a scheme: "shop.example:8443" on its own would parse with
  // "shop.example:" as its protocol and be rejected.
  const whole = /^[a-z][a-z0-9+.-]*:\/\//i.test(address) ? address : `https://${address}`;
  if (!address || !URL.canParse(whole)) return null;
  const { protocol, host, hostname } = new URL(whole);
  return /^https?:$/.test(protocol) && hostname ? `${protocol}//${host}`.toLowerCase() : null;
}

const websitesOf = (item: ItemOverview): string[] => [
  ...new Set(urlsOf(item).flatMap((url) => originOf(url) ?? [])),
];

/** Returns everything that an agent may know about an item before it requests a value. */
function describeItem(overview: ItemOverview, vault: VaultRef, item?: Item) {
  const websites = websitesOf(overview);
  // The has_ flags and `terminal` are absent if the item couldn't be loaded, so absent means
  // unknown, not false.
  return {
    id: overview.id,
    title: overview.title,
    category: overview.category,
    vault: vault.title,
    vault_id: overview.vaultId || vault.id,
    websites,
    domains: websites.map((origin) => new URL(origin).hostname),
    ...(item && {
      has_username: pickField(item, 'username') !== undefined,
      has_password: pickField(item, 'password') !== undefined,
      has_totp: pickField(item, 'totp') !== undefined,
      terminal: tagsOf(item).some((tag) => tag.toLowerCase() === TERMINAL_TAG),
    }),
  };
}

/** Loads items with their fields, and returns them by id. Items that can't be read are left out. */
async function fullItems(client: SecretClient, vault: string, ids: string[]): Promise<Map<string, Item>> {
  const items = new Map<string, Item>();
  if (ids.length === 0) return items;
  if (client.items.getAll) {
    const { individualResponses } = await client.items.getAll(vault, ids);
    // An entry without content is skipped, so one unreadable item doesn't fail the listing. If
    // getAll itself rejects, the whole listing fails.
    for (const { content } of individualResponses) if (content?.id) items.set(content.id, content);
    return items;
  }
  for (const id of ids) {
    const item = await client.items.get(vault, id).catch(() => null);
    if (item) items.set(id, item);
  }
  return items;
}

export async function listItems(
  client: SecretClient,
  chosen: readonly VaultRef[],
  { vault: reference, search }: Record<string, unknown>,
) {
  const vaults = matchVault(await vaultSets(client, chosen), reference);
  const needle = plain(search);
  const items: ReturnType<typeof describeItem>[] = [];
  let total = 0;
  for (const vault of vaults) {
    const found = (await client.items.list(vault.id, ACTIVE_ONLY)).filter((item) =>
      [item.title, ...websitesOf(item)].join(' ').toLowerCase().includes(needle),
    );
    total += found.length;
    // With 40 items taken so far, this vault adds at most 10. At 50 the slice is empty and
    // fullItems makes no call, but later vaults are still searched so that `total` stays complete.
    const taken = found.slice(0, MAX_ITEMS - items.length);
    const full = await fullItems(
      client,
      vault.id,
      taken.map(({ id }) => id),
    );
    items.push(...taken.map((item) => describeItem(item, vault, full.get(item.id))));
  }
  return {
    ok: true as const,
    vaults,
    count: items.length,
    total_matches: total,
    ...(total > items.length && { truncated: true as const }),
    items,
  };
}

/** Finds an item by "item" or "vault/item", where each part is an id or a title. */
export async function findItem(client: SecretClient, chosen: readonly VaultRef[], reference: unknown) {
  const text = typeof reference === 'string' ? reference.trim() : '';
  if (!text) throw new Refusal('bad_request');
  const slash = text.indexOf('/');
  // Without a slash the index is -1, so the vault part is empty and the whole text is the item.
  // Only the first slash divides: "team/a/b" means the item "a/b" in "team".
  const vaults = matchVault(await vaultSets(client, chosen), text.slice(0, Math.max(0, slash)));
  const wanted = text.slice(slash + 1).trim();
  if (!wanted) throw new Refusal('bad_request');
  const get = async (vault: VaultRef, id: string) => ({ vault, item: await client.items.get(vault.id, id) });

  const titled: { vault: VaultRef; id: string }[] = [];
  for (const vault of vaults) {
    const items = await client.items.list(vault.id, ACTIVE_ONLY);
    if (items.some(({ id }) => id === wanted)) return get(vault, wanted);
    // Titles that look like an id don't count: someone could name their item after the id of another one.
    if (ITEM_ID_RE.test(wanted)) continue;
    const named = items.filter(({ title }) => title?.toLowerCase() === wanted.toLowerCase());
    titled.push(...named.map(({ id }) => ({ vault, id })));
  }
  // Titles are collected from all searched vaults before this decision, so two items called "mail"
  // are ambiguous instead of the first one winning.
  const [first, second] = titled;
  if (!first || second) throw new Refusal(first ? 'ambiguous' : 'not_found');
  return get(first.vault, first.id);
}
