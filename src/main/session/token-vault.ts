/**
 * Keeps each token under one of two keys, plain or encrypted, with a cache in front of the store.
 * Reading goes through the cache, then the encrypted entry, then the plain one; writing updates
 * the store first and the cache last. The cipher may fail at any call: reading and migrating turn
 * that into a warning, while setting a token passes the error on.
 */
type TokenName = 'authToken' | 'refreshToken';
type StoreKey = TokenName | `${TokenName}Enc`;

interface TokenStore {
  get(key: StoreKey): string | undefined;
  set(key: StoreKey, value: string): void;
  delete(...keys: StoreKey[]): void;
}

export interface TokenCipher {
  available(): boolean;
  encrypt(text: string): Buffer;
  decrypt(bytes: Buffer): string;
}

const NAMES: readonly TokenName[] = ['authToken', 'refreshToken'];
const encKey = (name: TokenName): StoreKey => `${name}Enc`;
const reason = (error: unknown) => (error instanceof Error ? error.message : String(error));

/** Stores the tokens of the sign-in encrypted on disk, or only in memory if the system offers no encryption. */
export class TokenVault {
  /**
   * A missing entry means not read yet; null means known to be absent, so the store isn't asked
   * again.
   */
  private readonly cache = new Map<TokenName, string | null>();
  private warnedOfMemory = false;

  constructor(
    private readonly store: TokenStore,
    private readonly cipher: TokenCipher,
    private readonly warn: (line: string) => void = console.warn,
  ) {}

  /**
   * Asked anew each time, since the answer may change during a run. A cipher that throws counts as
   * unavailable.
   */
  canEncrypt(): boolean {
    try {
      return this.cipher.available();
    } catch {
      return false;
    }
  }

  /** Encrypts the tokens that older versions stored in plain text. Returns their names. */
  migrate(): TokenName[] {
    const plain = NAMES.filter((name) => this.store.get(name));
    if (plain.length > 0 && !this.canEncrypt()) {
      this.warn(
        '[Bolm] Die Verschlüsselung des Systems ist nicht verfügbar. Die Anmeldung bleibt unverschlüsselt in config.json.',
      );
      return [];
    }
    // The filter does the work as well: it keeps the names whose encryption succeeded, and one
    // failure doesn't stop the other token.
    return plain.filter((name) => {
      const value = this.store.get(name) ?? '';
      try {
        this.store.set(encKey(name), this.cipher.encrypt(value).toString('base64'));
      } catch (error) {
        this.warn(`[Bolm] Token ${name} konnte nicht verschlüsselt werden: ${reason(error)}`);
        return false;
      }
      // Only after the encrypted entry is set, so a failure above leaves the plain token usable.
      this.store.delete(name);
      this.cache.set(name, value);
      return true;
    });
  }

  get(name: TokenName): string | null {
    const known = this.cache.get(name);
    if (known !== undefined) return known;
    const value = this.read(name);
    this.cache.set(name, value);
    return value;
  }

  set(name: TokenName, value: string | null | undefined): void {
    if (!value) {
      this.clear(name);
      return;
    }
    if (this.canEncrypt()) {
      // If this throws, the former token stays both stored and cached.
      this.store.set(encKey(name), this.cipher.encrypt(value).toString('base64'));
      this.store.delete(name);
    } else {
      // Both entries go, or an earlier token would be back at the next start.
      this.store.delete(name, encKey(name));
      this.warnOnceOfMemory();
    }
    this.cache.set(name, value);
  }

  clear(name?: TokenName): void {
    const names = name ? [name] : NAMES;
    // Null rather than a removed entry, so that the next read doesn't go to the store.
    for (const each of names) this.cache.set(each, null);
    this.store.delete(...names.flatMap((each) => [each, encKey(each)]));
  }

  private read(name: TokenName): string | null {
    const encrypted = this.store.get(encKey(name));
    // An empty entry counts as none.
    if (!encrypted) return this.store.get(name) || null;
    try {
      return this.cipher.decrypt(Buffer.from(encrypted, 'base64')) || null;
    } catch (error) {
      this.warn(`[Bolm] Token ${name} nicht lesbar (${reason(error)}) -- abgemeldet.`);
      // If the key ring is only locked, the token may be readable at the next start.
      if (this.canEncrypt()) this.store.delete(encKey(name));
      return null;
    }
  }

  private warnOnceOfMemory(): void {
    if (this.warnedOfMemory) return;
    this.warnedOfMemory = true;
    this.warn(
      '[Bolm] Die Verschlüsselung des Systems ist nicht verfügbar. Die Anmeldung gilt nur, bis Bolm beendet wird.',
    );
  }
}
