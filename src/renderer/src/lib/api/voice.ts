import { liveSttUrl } from '@shared/voice/live-messages';
import { path } from './path';
import { member, withoutEmpty } from './responses';
import type { Transport } from './transport';

export interface VoiceCatalog {
  voices: { id: string; name: string; language?: string; [field: string]: unknown }[];
  languages: { code: string; name: string }[];
}

/** The speech recognition features that the service supports. */
interface SpeechAbilities {
  available?: unknown;
  stream?: unknown;
  utterances?: unknown;
  keepalive?: unknown;
}

/** The conversation in which a call takes place. */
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
    /** Returns the address and token for streaming speech, or null if the service doesn't report support for it. */
    transcribeStream: () =>
      abilities().then(
        (can) => (can?.stream === true ? { url: liveSttUrl(api.apiBase), token: api.token } : null),
        () => null,
      ),
    /** Returns whether the service accepts several utterances in one stream, and pauses in which no sound is sent. */
    transcribeCaps: () =>
      abilities().then(
        (can) => ({ utterances: can?.utterances === true, keepalive: can?.keepalive === true }),
        () => ({ utterances: false, keepalive: false }),
      ),
    /** Starts a call and returns its id. Also tells the service on which device the person speaks. */
    startVoiceCall: async (place: CallPlace, deviceId: string | null) =>
      member<unknown>(
        await api.req('POST', '/bolm/voice/call', {
          place,
          ...withoutEmpty({ device_id: deviceId || undefined }),
        }),
        'call_id',
      ),
    voiceCallHeartbeat: (id: string) => api.req('POST', path`/bolm/voice/call/${id}/heartbeat`),
    endVoiceCall: (id: string) => api.req('DELETE', path`/bolm/voice/call/${id}`),
  };
};
