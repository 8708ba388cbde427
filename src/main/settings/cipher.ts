import { safeStorage } from 'electron';

/** Encrypts what is stored on this computer, so that only this person's account on it can read it. */
export const systemCipher = {
  available: (): boolean => safeStorage.isEncryptionAvailable(),
  encrypt: (text: string): Buffer => safeStorage.encryptString(text),
  decrypt: (bytes: Buffer): string => safeStorage.decryptString(bytes),
};
