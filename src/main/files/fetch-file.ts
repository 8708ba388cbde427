export type Fetch = (address: string, options?: RequestInit) => Promise<Response>;

export type FetchLimits = {
  /** Redirects lead away from the address that was checked; refused unless said otherwise. */
  redirects?: boolean;
  maxBytes?: number;
};

/** The whole body; fails with a short phrase that the page can put into words. */
export async function fetchFile(
  fetch: Fetch,
  address: string,
  { redirects = false, maxBytes = Number.POSITIVE_INFINITY }: FetchLimits = {},
): Promise<Uint8Array> {
  const response = await fetch(address, { redirect: redirects ? 'follow' : 'error', credentials: 'omit' });
  const refuse = async (reason: string): Promise<never> => {
    await response.body?.cancel().catch(() => undefined);
    throw new Error(reason);
  };
  if (!response.ok) return refuse(`HTTP ${response.status}`);
  if (Number(response.headers.get('content-length')) > maxBytes) return refuse('too large');
  const chunks: Uint8Array[] = [];
  let size = 0;
  // The announced length may lie, so the body is measured while it comes in.
  for await (const chunk of response.body ?? []) {
    size += chunk.length;
    if (size > maxBytes) throw new Error('too large');
    chunks.push(chunk);
  }
  return Buffer.concat(chunks, size);
}

export const reasonOf = (failure: unknown): string =>
  failure instanceof Error ? failure.message : String(failure);
