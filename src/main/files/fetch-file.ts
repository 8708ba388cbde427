export type Fetch = (address: string, options?: RequestInit) => Promise<Response>;

type FetchLimits = {
  /** Redirects lead away from the address that was checked; refused unless said otherwise. */
  redirects?: boolean;
  maxBytes?: number;
};

/** The body as it comes in, so that no file has to fit into memory; fails with a short phrase that the page can put into words. */
export async function fetchFile(
  fetch: Fetch,
  address: string,
  { redirects = false, maxBytes = Number.POSITIVE_INFINITY }: FetchLimits = {},
): Promise<AsyncIterable<Uint8Array>> {
  const response = await fetch(address, { redirect: redirects ? 'follow' : 'error', credentials: 'omit' });
  const refuse = async (reason: string): Promise<never> => {
    await response.body?.cancel().catch(() => undefined);
    throw new Error(reason);
  };
  if (!response.ok) return refuse(`HTTP ${response.status}`);
  if (Number(response.headers.get('content-length')) > maxBytes) return refuse('too large');
  return measured(response.body ?? [], maxBytes);
}

/** The announced length may lie. */
async function* measured(body: AsyncIterable<Uint8Array> | Iterable<Uint8Array>, maxBytes: number) {
  let size = 0;
  for await (const chunk of body) {
    size += chunk.length;
    if (size > maxBytes) throw new Error('too large');
    yield chunk;
  }
}

export const reasonOf = (failure: unknown): string =>
  failure instanceof Error ? failure.message : String(failure);
