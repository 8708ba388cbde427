import type { CallFailure } from './failures';

export const MAX_RESULT_BYTES = 2 * 1024 * 1024;
/** Room for the JSON around the text of a shortened result. */
const ENVELOPE_BYTES = 4096;
const CUT_NOTE = '\n\n[truncated: the result was larger than 2 MB]';

/** A server's response to a call. */
export interface ToolAnswer {
  content?: unknown;
  structuredContent?: unknown;
  isError?: unknown;
}

export type McpResult =
  | { request_id: string; ok: true; content: unknown[]; isError?: true }
  | { request_id: string; ok: false; content: []; error_code: CallFailure };

export const errorResult = (request_id: string, error_code: CallFailure): McpResult => ({
  request_id,
  ok: false,
  content: [],
  error_code,
});

const jsonBytes = (value: unknown) => Buffer.byteLength(JSON.stringify(value));

/** Returns the longest beginning of a text that takes at most `limit` bytes as JSON, including escapes. */
function cutToBytes(text: string, limit: number): string {
  // Cut before encoding to save time: every character takes at least one byte.
  const json = Buffer.from(JSON.stringify(text.slice(0, limit)).slice(1, -1));
  // With `stream`, the decoder leaves out an incomplete character at the end.
  let cut = new TextDecoder('utf-8', { ignoreBOM: true }).decode(json.subarray(0, limit), { stream: true });
  for (;;) {
    try {
      return JSON.parse(`"${cut}"`);
    } catch {
      // The text ends within an escape such as \u0007.
      cut = cut.slice(0, -1);
    }
  }
}

/** Returns the server's response unchanged, or only its shortened text if it is too large for the service. */
export function okResult(request_id: string, answer: ToolAnswer): McpResult {
  let content: unknown[] = Array.isArray(answer.content) ? answer.content : [];
  if (content.length === 0 && answer.structuredContent !== undefined)
    content = [{ type: 'text', text: JSON.stringify(answer.structuredContent) }];
  const result = (items: unknown[]): McpResult => ({
    request_id,
    ok: true,
    content: items,
    ...(answer.isError === true && { isError: true }),
  });
  const whole = result(content);
  if (jsonBytes(whole) <= MAX_RESULT_BYTES) return whole;
  const texts = (content as ({ type?: unknown; text?: unknown } | null)[]).flatMap((item) =>
    item?.type === 'text' && typeof item.text === 'string' ? item.text : [],
  );
  const text = cutToBytes(texts.join('\n'), MAX_RESULT_BYTES - ENVELOPE_BYTES) + CUT_NOTE;
  return result([{ type: 'text', text }]);
}
