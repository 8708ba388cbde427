import {
  createCipheriv,
  createDecipheriv,
  createPublicKey,
  diffieHellman,
  generateKeyPairSync,
  hkdfSync,
  type KeyObject,
  randomBytes,
} from 'node:crypto';

/** Part of every key derivation. The service uses the same label, and couldn't decrypt any answer without it. */
const INFO = 'zavi-bolm/1password/1';

const KEY_BYTES = 32;
const VECTOR_BYTES = 12;
const TAG_BYTES = 16;

const rawPublic = (key: KeyObject): Buffer =>
  Buffer.from(String(key.export({ format: 'jwk' }).x), 'base64url');

function publicFromRaw(raw: Buffer): KeyObject {
  if (raw.length !== KEY_BYTES) throw new Error('bad public key');
  return createPublicKey({
    key: { kty: 'OKP', crv: 'X25519', x: raw.toString('base64url') },
    format: 'jwk',
  });
}

function aesKey(privateKey: KeyObject, publicKey: KeyObject, requestId: string): Buffer {
  const shared = diffieHellman({ privateKey, publicKey });
  const key = Buffer.from(hkdfSync('sha256', shared, '', `${INFO}|${requestId}`, KEY_BYTES));
  shared.fill(0);
  return key;
}

/** Encrypts an answer for the one request of the service that waits for it. `key` is the public key of that request. */
export function seal(key: string, payload: unknown, requestId: string): string {
  const theirs = publicFromRaw(Buffer.from(key, 'base64'));
  const own = generateKeyPairSync('x25519');
  const secret = aesKey(own.privateKey, theirs, requestId);
  const vector = randomBytes(VECTOR_BYTES);
  const plain = Buffer.from(JSON.stringify(payload));
  const cipher = createCipheriv('aes-256-gcm', secret, vector).setAAD(Buffer.from(requestId));
  const text = Buffer.concat([cipher.update(plain), cipher.final()]);
  plain.fill(0);
  secret.fill(0);
  return Buffer.concat([rawPublic(own.publicKey), vector, text, cipher.getAuthTag()]).toString('base64');
}

/** Decrypts an answer as the service does. Only tests and the stand-in service use it. */
export function openSealed(privateKey: KeyObject, sealed: string, requestId: string): unknown {
  const bytes = Buffer.from(sealed, 'base64');
  const text = KEY_BYTES + VECTOR_BYTES;
  const secret = aesKey(privateKey, publicFromRaw(bytes.subarray(0, KEY_BYTES)), requestId);
  const cipher = createDecipheriv('aes-256-gcm', secret, bytes.subarray(KEY_BYTES, text))
    .setAAD(Buffer.from(requestId))
    .setAuthTag(bytes.subarray(-TAG_BYTES));
  const plain = Buffer.concat([cipher.update(bytes.subarray(text, -TAG_BYTES)), cipher.final()]);
  return JSON.parse(plain.toString());
}

/** Generates a key pair as the service does for each of its requests. */
export function testKeypair(): { privateKey: KeyObject; key: string } {
  const { privateKey, publicKey } = generateKeyPairSync('x25519');
  return { privateKey, key: rawPublic(publicKey).toString('base64') };
}
