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
  const isTooLarge = Number(response.headers.get('content-length')) > maxBytes;
  if (!response.ok || isTooLarge) {
    await response.body?.cancel().catch(() => undefined);
    throw new Error(response.ok ? 'too large' : `HTTP ${response.status}`);
  }

  async function* read(): AsyncIterable<Uint8Array> {
    let size = 0;
    try {
      for await (const chunk of response.body ?? []) {
        silence.refresh();
        size += chunk.length;
        // The announced length may be wrong.
        if (size > maxBytes) throw new Error('too large');
        yield chunk;
      }
    } catch (failure) {
      // Electron and Node report an aborted request in different words.
      throw line.signal.aborted ? line.signal.reason : failure;
    }
  }
  return read();
}

export const reasonOf = (failure: unknown): string =>
  failure instanceof Error ? failure.message : String(failure);
