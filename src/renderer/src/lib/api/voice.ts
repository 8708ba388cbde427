import { liveSttUrl } from '@shared/voice/live-messages';
import type { Transport } from './transport';

export interface VoiceCatalog {
  voices: { id: string; name: string; language?: string; [field: string]: unknown }[];
  languages: { code: string; name: string }[];
}

/** What the service can do with speech. */
interface SpeechAbilities {
  available?: unknown;
  stream?: unknown;
}

export const voiceEndpoints = (api: Transport) => {
  const abilities = () => api.req<SpeechAbilities>('GET', '/bolm/transcribe');
  return {
    getVoiceCatalog: () => api.req<VoiceCatalog>('GET', '/bolm/voice/catalog'),
    transcribeAvailable: () =>
      abilities().then(
        (can) => can?.available === true,
        () => false,
      ),
    /** Where speech can be streamed to; null when the service takes recordings only, or doesn't answer. */
    transcribeStream: () =>
      abilities().then(
        (can) => (can?.stream === true ? { url: liveSttUrl(api.apiBase), token: api.token } : null),
        () => null,
      ),
  };
};
