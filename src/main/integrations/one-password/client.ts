import { app } from 'electron';
import { appFound } from './app';
import { Refusal } from './failures';

interface Vault {
  id: string;
  title: string;
  activeItemCount?: number;
}

export interface ItemOverview {
  id: string;
  title: string;
  category: string;
  vaultId: string;
  websites: { url: string }[];
}

export interface ItemField {
  id: string;
  title: string;
  fieldType: string;
  value: string;
  sectionId?: string;
  details?: { type: string; content?: object };
}

export interface Item extends ItemOverview {
  fields: ItemField[];
  sections: { id: string; title: string }[];
  tags: string[];
}

interface StateFilter {
  type: 'ByState';
  content: { active: boolean; archived: boolean };
}

/** The methods of 1Password's own client that are used here. They can access the person's whole account. */
export interface SecretClient {
  vaults: { list(): Promise<Vault[]> };
  items: {
    list(vault: string, filter: StateFilter): Promise<ItemOverview[]>;
    get(vault: string, item: string): Promise<Item>;
    getAll?(vault: string, items: string[]): Promise<{ individualResponses: { content?: Item }[] }>;
  };
}

let made: { account: string; client: Promise<SecretClient> } | null = null;

/** Returns the client of an account. It is reused, because 1Password asks the person to confirm each new one. */
export function getClient(account: string): Promise<SecretClient> {
  if (made?.account === account) return made.client;
  const making = { account, client: create(account) };
  made = making;
  // After a failure, the next call creates a new client: the person may have changed a setting in 1Password by then.
  making.client.catch(() => {
    if (made === making) made = null;
  });
  return making.client;
}

export function forgetClient(): void {
  made = null;
}

async function create(account: string): Promise<SecretClient> {
  if (!appFound()) throw new Refusal('app_missing');
  // Loaded on demand, because the library is large and most people never need it.
  const sdk = await import('@1password/sdk');
  return sdk.createClient({
    auth: new sdk.DesktopAuth(account),
    integrationName: 'Zavi Bolm',
    integrationVersion: `v${app.getVersion()}`,
  });
}
