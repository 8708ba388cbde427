import type { Transport } from './transport';

export interface VoiceCatalog {
  voices: { id: string; name: string; language?: string; [field: string]: unknown }[];
  languages: { code: string; name: string }[];
}

export const voiceEndpoints = (api: Transport) => ({
  getVoiceCatalog: () => api.req<VoiceCatalog>('GET', '/bolm/voice/catalog'),
});
