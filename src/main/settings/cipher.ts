import { safeStorage } from 'electron';

/** Encrypts stored data, so that only the person's system account on this computer can read it. */
export const systemCipher = {
  available: (): boolean => safeStorage.isEncryptionAvailable(),
  encrypt: (text: string): Buffer => safeStorage.encryptString(text),
  decrypt: (bytes: Buffer): string => safeStorage.decryptString(bytes),
};
