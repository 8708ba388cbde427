/** Far more than the service takes of an answer. */
const MOST_BYTES = 32 * 1024 * 1024;
/** Of all streams of events together; nobody talks that much who has something to say. */
const MOST_A_MINUTE = 256 * 1024 * 1024;
/** The smallest event has to be read, too. */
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
 * For one connection. Gives up a message that doesn't end, which would be kept until the application runs out of
 * memory, and a server that never stops sending, which would keep the computer busy.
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
    // A stream of events may go on for days.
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
