import fs from 'node:fs';
import { syncBuiltinESMExports } from 'node:module';
import type { TestAccount } from './account';

const LIBRARY = /op_sdk_ipc_client/;

interface Message {
  kind: string;
  payload: string;
}
interface Params {
  vault_id: string;
  item_id: string;
  item_ids: string[];
}

/**
 * Simulates an installed 1Password app by replacing the library through which 1Password's own client communicates with
 * it. The client itself is the real one.
 */
export function installApp({ client, unkind, asked }: TestAccount): () => void {
  const { existsSync } = fs;
  const { dlopen } = process;

  const calls: Record<string, (params: Params) => Promise<unknown>> = {
    VaultsList: () => client.vaults.list(),
    ItemsList: ({ vault_id }) =>
      client.items.list(vault_id, { type: 'ByState', content: { active: true, archived: false } }),
    ItemsGet: ({ vault_id, item_id }) => client.items.get(vault_id, item_id),
    ItemsGetAll: ({ vault_id, item_ids }) => client.items.getAll!(vault_id, item_ids),
  };
  async function perform({ kind, payload }: Message): Promise<string> {
    if (kind === 'init_client') {
      asked.push('confirm');
      await unkind.confirmed;
      if (unkind.fails) throw new Error(unkind.fails);
      return '1';
    }
    if (kind !== 'invoke') return '';
    const { name, parameters } = JSON.parse(Buffer.from(payload, 'base64').toString()).invocation.parameters;
    return JSON.stringify(await calls[name]!(parameters));
  }
  async function sendMessage(message: Uint8Array): Promise<Uint8Array> {
    const answer = await perform(JSON.parse(Buffer.from(message).toString())).then(
      (text) => ({ success: true, payload: [...Buffer.from(text)] }),
      ({ message }: Error) => ({
        success: false,
        payload: [...Buffer.from(JSON.stringify({ name: 'Other', message }))],
      }),
    );
    return Buffer.from(JSON.stringify(answer));
  }

  fs.existsSync = (path) => LIBRARY.test(String(path)) || existsSync(path);
  process.dlopen = (module: object, path: string, ...more: []) => {
    if (LIBRARY.test(path)) Object.assign(module, { exports: { sendMessage } });
    else dlopen.call(process, module, path, ...more);
  };
  syncBuiltinESMExports();
  return () => {
    fs.existsSync = existsSync;
    process.dlopen = dlopen;
    syncBuiltinESMExports();
  };
}
