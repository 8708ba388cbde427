const LOOPBACK = /^(localhost|127(\.\d+){3}|\[::1\])$/;

/**
 * Throws if updates would come from another computer without https. Someone on the network could then replace them, and
 * not every system checks their signature before the application runs them.
 */
export function requireSafeFeed(address: string): void {
  const url = URL.parse(address);
  if (url?.protocol === 'https:' || (url?.protocol === 'http:' && LOOPBACK.test(url.hostname))) return;
  throw new Error(`Updates come by https only, not from ${address}`);
}
