type Values = Record<string, string>;
/** New header values by the header's name. null keeps the stored value. */
type NewValues = Record<string, string | null>;

interface TextStore {
  get(id: string): string;
  set(id: string, text: string): void;
  delete(id: string): void;
}

interface Cipher {
  available(): boolean;
  encrypt(text: string): Buffer;
  decrypt(bytes: Buffer): string;
}

/** Stores the header values of each server encrypted. If encryption isn't available, it stores nothing. */
export class SecretMap {
  constructor(
    private readonly store: TextStore,
    private readonly cipher: Cipher,
  ) {}

  canEncrypt(): boolean {
    try {
      return this.cipher.available();
    } catch {
      return false;
    }
  }

  get(id: string): Values {
    try {
      const values = JSON.parse(this.cipher.decrypt(Buffer.from(this.store.get(id), 'base64')));
      return Object.fromEntries(
        Object.entries<string>(values).filter(([, value]) => typeof value === 'string'),
      );
    } catch {
      return {};
    }
  }

  /** Stores header values, and returns the names of the headers that have one. */
  set(id: string, values: NewValues): string[] {
    // Without encryption, stored values can't be read either, so those that should be kept would be lost.
    const needsEncryption = Object.values(values).some((value) => value !== null || this.store.get(id));
    if (needsEncryption && !this.canEncrypt()) throw new Error('encryption_unavailable');
    const next = this.resolve(id, values);
    const names = Object.keys(next);
    if (names.length === 0) this.store.delete(id);
    else this.store.set(id, this.cipher.encrypt(JSON.stringify(next)).toString('base64'));
    return names;
  }

  /** Replaces null with the stored values, without storing anything. */
  resolve(id: string | null, values: NewValues): Values {
    const stored = id ? this.get(id) : {};
    const used = Object.entries(values).map(([name, value]) => [name, value ?? stored[name]] as const);
    return Object.fromEntries(used.filter((each): each is [string, string] => each[1] !== undefined));
  }

  delete(id: string): void {
    this.store.delete(id);
  }
}
