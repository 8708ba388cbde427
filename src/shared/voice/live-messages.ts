export type LiveSttMessage =
  | { type: 'ready' }
  /** `text` is everything recognised so far. `stable` is its beginning, which won't change any more. */
  | { type: 'partial'; text: string; stable: string }
  | { type: 'final'; text: string }
  | { type: 'error'; code: string };

/** Options that all voice connections to the service have in common. */
export interface VoiceLineOptions {
  /** The platform's WebSocket class. */
  Socket: new (
    url: string,
  ) => WebSocket;
  url: string;
  /** Sent in the first message, never in the address. */
  token: string;
  lang: string;
}

export const serviceVoiceUrl = (apiBase: string, path: string): string =>
  apiBase.replace(/\/+$/, '').replace(/^http/i, 'ws') + path;

/** Returns the address of the service's live speech-to-text socket. */
export const liveSttUrl = (apiBase: string): string => serviceVoiceUrl(apiBase, '/bolm/transcribe/stream');

const textOf = (value: unknown, otherwise = '') => (typeof value === 'string' ? value : otherwise);

/** Parses a message from the live speech-to-text socket. Returns null for unreadable messages and unknown types. */
export function parseServerMessage(frame: unknown): LiveSttMessage | null {
  const { type, text, stable, code } = fieldsOf(frame);
  switch (type) {
    case 'ready':
      return { type };
    case 'partial':
      return { type, text: textOf(text), stable: textOf(stable) };
    case 'final':
      return { type, text: textOf(text) };
    case 'error':
      return { type, code: textOf(code, 'failed') };
    default:
      return null;
  }
}

function fieldsOf(frame: unknown): Record<string, unknown> {
  if (typeof frame !== 'string') return {};
  try {
    return JSON.parse(frame) ?? {};
  } catch {
    return {};
  }
}
