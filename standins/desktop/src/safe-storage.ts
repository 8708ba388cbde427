/*
 * Encrypts and decrypts strings with AES-256-GCM, using a key kept in a file in the profile
 * folder. The encrypted buffer holds a three-byte mark, a 12-byte nonce, the 16-byte tag and the
 * ciphertext, in that order. Both directions read the key from disk on each call and throw while
 * the shared availability switch is off.
 */
import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto';
import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { paths } from './paths';

const mark = Buffer.from('v10');
let available = true;

/** Returns the encryption key from a private file in the profile. Electron uses the system's keychain instead. */
function readKey(): Buffer {
  const file = join(paths.get('userData'), 'standin-storage-key');
  try {
    // `wx` fails if the file exists, so a later call can't replace the key and make earlier
    // ciphertexts unreadable.
    writeFileSync(file, randomBytes(32), { flag: 'wx', mode: 0o600 });
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'EEXIST') throw error;
  }
  return readFileSync(file);
}

function encryptString(text: string): Buffer {
  if (!available)
    throw new Error(
      'Error while encrypting the text provided to safeStorage.encryptString. Encryption is not available.',
    );
  const start = randomBytes(12);
  const cipher = createCipheriv('aes-256-gcm', readKey(), start);
  const body = Buffer.concat([cipher.update(text, 'utf8'), cipher.final()]);
  return Buffer.concat([mark, start, cipher.getAuthTag(), body]);
}

function decryptString(bytes: Buffer): string {
  const failed = 'Error while decrypting the ciphertext provided to safeStorage.decryptString.';
  if (!available) throw new Error(`${failed} Decryption is not available.`);
  if (!bytes.subarray(0, 3).equals(mark))
    throw new Error(`${failed} Ciphertext does not appear to be encrypted.`);
  try {
    // The offsets mirror `encryptString`: nonce in bytes 3 to 14, tag in 15 to 30, text from 31.
    // `final` throws if the tag doesn't match.
    const cipher = createDecipheriv('aes-256-gcm', readKey(), bytes.subarray(3, 15));
    cipher.setAuthTag(bytes.subarray(15, 31));
    return Buffer.concat([cipher.update(bytes.subarray(31)), cipher.final()]).toString('utf8');
  } catch {
    throw new Error(failed);
  }
}

export const safeStorage = {
  isEncryptionAvailable: () => available,
  encryptString,
  decryptString,
  getSelectedStorageBackend: () => 'gnome_libsecret' as const,
  setUsePlainTextEncryption: () => {},
};
export const setStorageAvailable = (value: boolean) => {
  available = value;
};
