import { randomUUID } from 'node:crypto';
import { openSealed, testKeypair } from '@shared/sealed-answer';
import { ServiceError } from '../http/errors';
import type { Live, LiveConnection } from '../live';

const PATIENCE_MS = 20_000;

interface SecretAnswer {
  ok: boolean;
  code?: string;
  value?: string;
  item_title?: string;
  urls?: string[];
  items?: { id: string; title: string; vault_id: string; has_password?: boolean }[];
  [more: string]: unknown;
}

/** Requests logins from 1Password on people's computers, as agents would. */
export class Secrets {
  /** Link id, which a computer sends with `secrets.hello` → its live socket. */
  private readonly links = new Map<string, LiveConnection>();
  private readonly calls = new Map<string, (sealed: string) => void>();
  /** The link ids of computers that have signed off with `secrets.bye`. */
  readonly left: string[] = [];

  constructor(private readonly live: Live) {
    live.onLink('secrets', (connection, type, data) => {
      const { link_id, request_id, sealed } = data as Record<string, string>;
      if (type === 'secrets.result') return this.calls.get(request_id ?? '')?.(sealed ?? '');
      if (!link_id) return;
      if (type === 'secrets.bye') {
        this.left.push(link_id);
        this.links.delete(link_id);
      }
      if (type !== 'secrets.hello') return;
      this.links.set(link_id, connection);
      connection.socket.once('close', () => {
        if (this.links.get(link_id) === connection) this.links.delete(link_id);
      });
      live.toUser(connection.userId, 'secrets.registered', {}, (one) => one === connection);
    });
  }

  /** Sends a request with a new public key, and decrypts the response. `more` overrides fields of the request. */
  ask(user: string, op: string, params: object = {}, more: object = {}): Promise<SecretAnswer> {
    const request_id = randomUUID();
    const { privateKey, key } = testKeypair();
    return new Promise((resolve, reject) => {
      const timer = setTimeout(
        () => reject(new ServiceError(504, 'device_timeout', 'The computer did not answer.')),
        PATIENCE_MS,
      );
      this.calls.set(request_id, (sealed) => {
        clearTimeout(timer);
        this.calls.delete(request_id);
        resolve(openSealed(privateKey, sealed, request_id) as SecretAnswer);
      });
      const expires_at = (Date.now() + PATIENCE_MS) / 1000;
      this.live.toUser(user, 'secrets.request', { request_id, key, op, params, expires_at, ...more });
    });
  }

  /** Reads a password as an agent would, but returns only which login it belongs to. */
  async probe(user: string, link: string) {
    if (this.links.get(link)?.userId !== user)
      throw new ServiceError(409, 'device_offline', 'The computer is not reachable.');
    const done = ({ ok, code = 'failed', ...answer }: SecretAnswer) => {
      if (!ok) throw new ServiceError(409, code, 'The computer could not answer.');
      return answer;
    };
    const { items } = done(await this.ask(user, 'list'));
    const item = items?.find(({ has_password }) => has_password);
    if (!item) throw new ServiceError(409, 'no_items', 'There is no login with a password.');
    const reference = `${item.vault_id}/${item.id}`;
    const { urls } = done(await this.ask(user, 'resolve', { item: reference, field: 'password' }));
    return { field: 'password', item_title: item.title, has_website: Boolean(urls?.length) };
  }
}
