/*
 * Exercises the vault against a plain object as its store and a cipher that merely prefixes the
 * text. Each test passes the stored entries and overrides single cipher methods to make them fail,
 * then compares the results, the remaining entries and the warnings.
 */
import { expect, test } from 'vitest';
import { type TokenCipher, TokenVault } from './token-vault';

/**
 * The vault changes the passed object itself, so a test can hand the same object to a second
 * vault, which starts with an empty cache like a new run.
 */
function open(stored: Record<string, string>, cipher: Partial<TokenCipher> = {}) {
  const store = {
    get: (key: string) => stored[key],
    set: (key: string, value: string) => {
      stored[key] = value;
    },
    delete: (...keys: string[]) => {
      for (const key of keys) delete stored[key];
    },
  };
  const warnings: string[] = [];
  const vault = new TokenVault(
    store,
    {
      available: () => true,
      encrypt: (text) => Buffer.from(`locked:${text}`),
      decrypt: (bytes) => {
        const text = bytes.toString();
        if (!text.startsWith('locked:')) throw new Error('wrong key');
        // The prefix 'locked:' has 7 characters.
        return text.slice(7);
      },
      ...cipher,
    },
    (line) => warnings.push(line),
  );
  return { vault, stored, warnings };
}

const locked = (text: string) => Buffer.from(`locked:${text}`).toString('base64');

test('plain tokens of older versions are encrypted, even if one of them can’t be', () => {
  const { vault, stored, warnings } = open(
    { authToken: 'a', refreshToken: 'r' },
    {
      encrypt: (text) => {
        if (text === 'a') throw new Error('busy');
        return Buffer.from(`locked:${text}`);
      },
    },
  );
  expect(vault.migrate()).toEqual(['refreshToken']);
  expect(stored).toEqual({ authToken: 'a', refreshTokenEnc: locked('r') });
  // The first token is still read from its plain entry, as no encrypted one exists; the second
  // comes from the cache that migrate filled.
  expect([vault.get('authToken'), vault.get('refreshToken')]).toEqual(['a', 'r']);
  expect(warnings).toEqual(['[Bolm] Token authToken konnte nicht verschlüsselt werden: busy']);
});

test('without encryption a sign-in lasts for the run and never reaches the disk', () => {
  const { vault, stored, warnings } = open(
    { authToken: 'old', authTokenEnc: 'older' },
    { available: () => false },
  );
  vault.set('authToken', 'secret');
  vault.set('refreshToken', 'secret too');
  expect(vault.get('authToken')).toBe('secret');
  // Setting a token deletes its plain and its encrypted entry, so the old sign-in can't return at
  // the next start either.
  expect(stored).toEqual({});
  expect(warnings).toHaveLength(1);
});

test('an unreadable token is removed, and a plain one beside it doesn’t sign the person in', () => {
  const { vault, stored } = open({ authTokenEnc: 'bm9uc2Vuc2U=', authToken: 'plain' });
  expect(vault.get('authToken')).toBeNull();
  // The plain entry is consulted only if there is no encrypted one. A failed decryption ends in
  // null, without a fallback.
  expect(stored).toEqual({ authToken: 'plain' });
});

test('the former sign-in is kept if a new one can’t be encrypted', () => {
  const { vault, stored } = open({ authTokenEnc: locked('former') });
  expect(vault.get('authToken')).toBe('former');
  const failing = open(stored, {
    encrypt: () => {
      throw new Error('locked keychain');
    },
  });
  expect(() => failing.vault.set('authToken', 'next')).toThrow('locked keychain');
  // Encryption throws before the store or the cache is touched, so this vault still reads the
  // former entry.
  expect(failing.vault.get('authToken')).toBe('former');
});
