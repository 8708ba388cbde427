import { getState, subscribeStore } from '@/store/state';

/** The local pictures of a sent message are kept at least this long, while the service's own pictures load. */
const GRACE_MS = 60_000;

/** Frees local pictures once no pending or failed message shows them any more. */
export function releasePreviews(addresses: readonly string[]): void {
  if (addresses.length === 0) return;
  const needed = () =>
    getState().pending.some((entry) =>
      entry.attachments?.some(({ preview_url }) => preview_url && addresses.includes(preview_url)),
    );
  const release = () => {
    for (const address of addresses) URL.revokeObjectURL(address);
  };
  setTimeout(() => {
    if (!needed()) return release();
    const stop = subscribeStore(() => {
      if (needed()) return;
      stop();
      release();
    });
  }, GRACE_MS);
}
