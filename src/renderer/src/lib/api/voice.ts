import { liveSttUrl } from '@shared/voice/live-messages';
import { given, member } from './answers';
import { path } from './path';
import type { Transport } from './transport';

export interface VoiceCatalog {
  voices: { id: string; name: string; language?: string; [field: string]: unknown }[];
  languages: { code: string; name: string }[];
}

/** What the service can do with speech. */
interface SpeechAbilities {
  available?: unknown;
  stream?: unknown;
  utterances?: unknown;
  keepalive?: unknown;
}

/** Where a call takes place. */
export interface CallPlace {
  kind: 'dm' | 'channel' | 'thread';
  channel_id: string;
  thread_root_id?: string;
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
    /** What a stream to the service may hold: many utterances, and pauses without sound. */
    transcribeCaps: () =>
      abilities().then(
        (can) => ({ utterances: can?.utterances === true, keepalive: can?.keepalive === true }),
        () => ({ utterances: false, keepalive: false }),
      ),
    /** Answers the call's id. The service then knows on which device the person speaks. */
    startVoiceCall: async (place: CallPlace, deviceId: string | null) =>
      member<unknown>(
        await api.req('POST', '/bolm/voice/call', { place, ...given({ device_id: deviceId || undefined }) }),
        'call_id',
      ),
    voiceCallHeartbeat: (id: string) => api.req('POST', path`/bolm/voice/call/${id}/heartbeat`),
    endVoiceCall: (id: string) => api.req('DELETE', path`/bolm/voice/call/${id}`),
  };
};
