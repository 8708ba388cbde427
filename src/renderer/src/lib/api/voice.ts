import { liveSttUrl } from '@shared/live-stt-url';
import { given, member } from './answers';
import { path } from './path';
import type { Transport } from './transport';

export interface CallPlace {
  kind: 'dm' | 'channel' | 'thread';
  channel_id: string;
  thread_root_id?: string;
}

export interface VoiceCatalog {
  voices: { id: string; name: string; language?: string; [field: string]: unknown }[];
  languages: { code: string; name: string }[];
}

export const voiceEndpoints = (api: Transport) => {
  /** What the service can do with speech; one that can't be asked can do nothing. */
  const capability = async (name: string): Promise<boolean> =>
    member<unknown>(await api.req('GET', '/bolm/transcribe').catch(() => null), name) === true;

  return {
    transcribeAvailable: () => capability('available'),
    transcribeStream: async () =>
      (await capability('stream')) ? { url: liveSttUrl(api.apiBase), token: api.token } : null,
    transcribeCaps: async () => {
      const answer = await api.req('GET', '/bolm/transcribe').catch(() => null);
      return {
        utterances: member<unknown>(answer, 'utterances') === true,
        keepalive: member<unknown>(answer, 'keepalive') === true,
      };
    },

    startVoiceCall: (place: CallPlace, deviceId?: string | null) =>
      api.req<{ call_id: string }>('POST', '/bolm/voice/call', { place, ...given({ device_id: deviceId }) }),
    /** Fails with status 409 once the call was taken over on another device. */
    voiceCallHeartbeat: async (call: string): Promise<void> => {
      await api.req('POST', path`/bolm/voice/call/${call}/heartbeat`);
    },
    endVoiceCall: async (call: string): Promise<void> => {
      await api.req('DELETE', path`/bolm/voice/call/${call}`);
    },
    getVoiceCatalog: () => api.req<VoiceCatalog>('GET', '/bolm/voice/catalog'),
  };
};
