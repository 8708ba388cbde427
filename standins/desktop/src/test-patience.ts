import { vi } from 'vitest';

// The default limit of one second is too short on a busy machine. `vitest.config.ts` sets the limit of `expect.poll`.
const LIMIT_MS = 30_000;
const { waitFor, waitUntil } = vi;
vi.waitFor = (callback, options = LIMIT_MS) => waitFor(callback, options);
vi.waitUntil = (callback, options = LIMIT_MS) => waitUntil(callback, options);
if (typeof document !== 'undefined') {
  const { configure } = await import('@testing-library/react');
  configure({ asyncUtilTimeout: LIMIT_MS });
}
