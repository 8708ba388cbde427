/** Proof Key for Code Exchange, method S256. Without the verifier, an intercepted one-time code is useless. */
interface PkcePair {
  /** Kept in memory until the one-time code is exchanged. */
  verifier: string;
  challenge: string;
}

const RANDOM_BYTES = 32;

const base64UrlEncode = (bytes: Uint8Array) =>
  btoa(String.fromCharCode(...bytes))
    .replaceAll('+', '-')
    .replaceAll('/', '_')
    .replace(/=+$/, '');

export async function makePkcePair(random: Uint8Array): Promise<PkcePair> {
  if (random.length < RANDOM_BYTES) throw new Error('pkce: need 32 random bytes');
  const verifier = base64UrlEncode(random.subarray(0, RANDOM_BYTES));
  const digest = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(verifier));
  return { verifier, challenge: base64UrlEncode(new Uint8Array(digest)) };
}

export const createPkcePair = () => makePkcePair(crypto.getRandomValues(new Uint8Array(RANDOM_BYTES)));
