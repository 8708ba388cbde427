/** Limit for one response or one event. The service accepts far less. */
const MOST_BYTES = 32 * 1024 * 1024;
/** Limit per minute for all event streams of a connection together. No working server sends that much. */
const MOST_A_MINUTE = 256 * 1024 * 1024;
/** Added to the size of each event, because even the smallest takes time to process. */
const EVENT_BYTES = 8 * 1024;
const MINUTE_MS = 60_000;

const ENDS = ['\n\n', '\n\r\n'];

function eventsIn(chunk: Uint8Array): number {
  const bytes = Buffer.from(chunk.buffer, chunk.byteOffset, chunk.byteLength);
  let events = 0;
  for (const end of ENDS)
    for (let at = bytes.indexOf(end); at >= 0; at = bytes.indexOf(end, at + end.length)) events++;
  return events;
}

/**
 * Returns a `fetch` function for one connection. It aborts an endless message, which would fill the memory, and the
 * stream of a server that never stops sending, which would keep the computer busy.
 */
export function boundedFetch() {
  let minute = { start: 0, taken: 0 };
  const take = (bytes: number) => {
    if (Date.now() - minute.start > MINUTE_MS) minute = { start: Date.now(), taken: 0 };
    minute.taken += bytes;
    return minute.taken;
  };
  return async (address: string | URL, init?: RequestInit): Promise<Response> => {
    const response = await fetch(address, init);
    if (!response.body) return response;
    // An event stream may stay open for days, so the limit applies to each of its events.
    const isStream = response.headers.get('content-type')?.includes('text/event-stream');
    let size = 0;
    const counted = new TransformStream<Uint8Array, Uint8Array>({
      transform(chunk, out) {
        const events = isStream ? eventsIn(chunk) : 0;
        size = events > 0 ? 0 : size + chunk.byteLength;
        const tooMuch = isStream && take(chunk.byteLength + events * EVENT_BYTES) > MOST_A_MINUTE;
        if (size > MOST_BYTES || tooMuch) throw new Error('The server’s answer is too large');
        out.enqueue(chunk);
      },
    });
    return new Response(response.body.pipeThrough(counted), response);
  };
}
