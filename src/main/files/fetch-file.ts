export type Fetch = (address: string, options?: RequestInit) => Promise<Response>;

type FetchLimits = {
  /** Redirects lead away from the address that was checked; refused unless said otherwise. */
  redirects?: boolean;
  maxBytes?: number;
};

/** A line can be neither alive nor dead for many minutes: after such a silence it counts as broken. */
const PATIENCE_MS = 60_000;

/** The body as it comes in, so that no file has to fit into memory; fails with a short phrase that the page can put into words. */
export async function fetchFile(
  fetch: Fetch,
  address: string,
  { redirects = false, maxBytes = Number.POSITIVE_INFINITY }: FetchLimits = {},
): Promise<AsyncIterable<Uint8Array>> {
  const line = new AbortController();
  const silence = setTimeout(() => line.abort(new Error('timeout')), PATIENCE_MS).unref();
  const response = await fetch(address, {
    redirect: redirects ? 'follow' : 'error',
    credentials: 'omit',
    signal: line.signal,
  });
  const refuse = async (reason: string): Promise<never> => {
    await response.body?.cancel().catch(() => undefined);
    throw new Error(reason);
  };
  if (!response.ok) return refuse(`HTTP ${response.status}`);
  if (Number(response.headers.get('content-length')) > maxBytes) return refuse('too large');
  return measured(response.body ?? [], maxBytes, silence, line.signal);
}

/** The announced length may lie. */
async function* measured(
  body: AsyncIterable<Uint8Array> | Iterable<Uint8Array>,
  maxBytes: number,
  silence: NodeJS.Timeout,
  signal: AbortSignal,
) {
  let size = 0;
  try {
    for await (const chunk of body) {
      silence.refresh();
      size += chunk.length;
      if (size > maxBytes) throw new Error('too large');
      yield chunk;
    }
  } catch (failure) {
    // Each host has its own words for a line that was given up.
    throw signal.aborted ? signal.reason : failure;
  }
}

export const reasonOf = (failure: unknown): string =>
  failure instanceof Error ? failure.message : String(failure);
