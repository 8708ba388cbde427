export type Fetch = (address: string, options?: RequestInit) => Promise<Response>;

type FetchLimits = {
  /** Whether to follow redirects, although their targets aren't checked. By default, a redirect is an error. */
  redirects?: boolean;
  maxBytes?: number;
};

/** A download is aborted after this time without data, because a dead connection may go unnoticed for many minutes. */
const PATIENCE_MS = 60_000;

/**
 * Downloads a file as a stream, so that it doesn't have to fit into memory. Throws errors with short phrases, which the
 * page replaces with texts for people.
 */
export async function fetchFile(
  fetch: Fetch,
  address: string,
  { redirects = false, maxBytes = Number.POSITIVE_INFINITY }: FetchLimits = {},
): Promise<AsyncIterable<Uint8Array>> {
  const controller = new AbortController();
  const silence = setTimeout(() => controller.abort(new Error('timeout')), PATIENCE_MS).unref();
  const response = await fetch(address, {
    redirect: redirects ? 'follow' : 'error',
    credentials: 'omit',
    signal: controller.signal,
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
      throw controller.signal.aborted ? controller.signal.reason : failure;
    }
  }
  return read();
}

export const reasonOf = (failure: unknown): string =>
  failure instanceof Error ? failure.message : String(failure);
