type Values = Record<string, string>;
/** null keeps what is stored. */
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

/** The header values of each server, encrypted. What can't be encrypted is not stored at all. */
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

  /** The names of the headers that have a value now. */
  set(id: string, values: NewValues): string[] {
    // Without encryption the stored values can't be read either: those that are to be kept would be lost.
    if (Object.keys(values).length > 0 && !this.canEncrypt()) throw new Error('encryption_unavailable');
    const next = this.resolve(id, values);
    const names = Object.keys(next);
    if (names.length === 0) this.store.delete(id);
    else this.store.set(id, this.cipher.encrypt(JSON.stringify(next)).toString('base64'));
    return names;
  }

  /** The values to use, without storing anything. */
  resolve(id: string | null, values: NewValues): Values {
    const stored = id ? this.get(id) : {};
    const used = Object.entries(values).map(([name, value]) => [name, value ?? stored[name]] as const);
    return Object.fromEntries(used.filter((each): each is [string, string] => each[1] !== undefined));
  }

  delete(id: string): void {
    this.store.delete(id);
  }
}
