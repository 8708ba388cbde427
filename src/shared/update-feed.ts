const LOOPBACK = /^(localhost|127(\.\d+){3}|\[::1\])$/;

/**
 * Updates are programs that the application runs, and not every system checks who made them: nobody on the way may
 * put others in their place.
 */
export function requireSafeFeed(address: string): void {
  const url = URL.parse(address);
  if (url?.protocol === 'https:' || (url?.protocol === 'http:' && LOOPBACK.test(url.hostname))) return;
  throw new Error(`Updates come by https only, not from ${address}`);
}
