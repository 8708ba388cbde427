export type LiveSttMessage =
  | { type: 'ready' }
  /** All that was said so far; `stable` is its beginning that won't change any more. */
  | { type: 'partial'; text: string; stable: string }
  | { type: 'final'; text: string }
  | { type: 'error'; code: string };

/** What every line to the service's speech needs. */
export interface VoiceLineOptions {
  /** The platform's own. */
  Socket: new (
    url: string,
  ) => WebSocket;
  url: string;
  /** Travels in the first message, never in the address. */
  token: string;
  lang: string;
}

export const serviceVoiceUrl = (apiBase: string, path: string): string =>
  apiBase.replace(/\/+$/, '').replace(/^http/i, 'ws') + path;

/** The service's live speech-to-text socket. */
export const liveSttUrl = (apiBase: string): string => serviceVoiceUrl(apiBase, '/bolm/transcribe/stream');

const textOf = (value: unknown, otherwise = '') => (typeof value === 'string' ? value : otherwise);

/** What the service says on that socket; null for everything that this version doesn't know. */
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
