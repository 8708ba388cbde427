/*
 * Seals an answer and opens it again, then checks that another request ID, another private key or
 * a single changed bit makes opening fail.
 */
import { expect, test } from 'vitest';
import { openSealed, seal, testKeypair } from './sealed-answer';

const ID = '0f8fad5b-d9cb-469f-a165-70867728950e';

test('an answer can be decrypted only by the request that waits for it', () => {
  const { key, privateKey } = testKeypair();
  const payload = { value: 'ä'.repeat(20) };
  const sealed = seal(key, payload, ID);
  expect(sealed).not.toBe(seal(key, payload, ID));
  expect(openSealed(privateKey, sealed, ID)).toEqual(payload);
  // 32 bytes of public key, 12 of vector and 16 of tag surround the encrypted text.
  expect(Buffer.from(sealed, 'base64')).toHaveLength(60 + Buffer.byteLength(JSON.stringify(payload)));

  expect(() => openSealed(privateKey, sealed, ID.replace('0', '1'))).toThrow();
  expect(() => openSealed(testKeypair().privateKey, sealed, ID)).toThrow();
  // Byte 0 is in the public key, 40 in the vector, 50 and 80 in the text.
  for (const at of [0, 40, 50, 80]) {
    const changed = Buffer.from(sealed, 'base64');
    changed[at]! ^= 1;
    expect(() => openSealed(privateKey, changed.toString('base64'), ID)).toThrow();
  }
});

test.each([31, 33])('a public key of %i bytes is rejected', (length) => {
  expect(() => seal(Buffer.alloc(length, 7).toString('base64'), {}, ID)).toThrow('bad public key');
});
