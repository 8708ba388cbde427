/** Far more than the service takes of an answer. */
const MOST_BYTES = 32 * 1024 * 1024;

const endsEvent = (chunk: Uint8Array): boolean => {
  const bytes = Buffer.from(chunk.buffer, chunk.byteOffset, chunk.byteLength);
  return bytes.includes('\n\n') || bytes.includes('\n\r\n');
};

/** Gives up a message that doesn't end: it would be kept until the application runs out of memory. */
export async function boundedFetch(address: string | URL, init?: RequestInit): Promise<Response> {
  const response = await fetch(address, init);
  if (!response.body) return response;
  // A stream of events may go on for days.
  const isStream = response.headers.get('content-type')?.includes('text/event-stream');
  let size = 0;
  const counted = new TransformStream<Uint8Array, Uint8Array>({
    transform(chunk, out) {
      size = isStream && endsEvent(chunk) ? 0 : size + chunk.byteLength;
      if (size > MOST_BYTES) throw new Error('The server’s answer is too large');
      out.enqueue(chunk);
    },
  });
  return new Response(response.body.pipeThrough(counted), response);
}
