const LOOPBACK = /^(localhost|127(\.\d+){3}|\[::1\])$/;

/**
 * Requires https. The application runs updates as programs, and not every system checks their signature, so nobody on
 * the network may be able to replace them.
 */
export function requireSafeFeed(address: string): void {
  const url = URL.parse(address);
  if (url?.protocol === 'https:' || (url?.protocol === 'http:' && LOOPBACK.test(url.hostname))) return;
  throw new Error(`Updates come by https only, not from ${address}`);
}
