import { member } from './answers';
import { path } from './path';
import type { Transport } from './transport';

export interface PreviewShare {
  id: string;
  url: string;
  expires_at: string;
}

export type ShareLifetime = '1h' | '24h' | '7d';

/** A web page that an agent serves while it works on it. */
export interface Preview {
  id: string;
  agent_id: string;
  kind: 'server' | 'static';
  port?: number | null;
  path?: string;
  title: string;
  url: string;
  favicon?: string | null;
  status: 'live' | 'stopped' | 'archived' | 'deleted';
  status_detail?: string | null;
  stop_reason?: 'idle' | 'manual' | 'agent' | null;
  shares?: PreviewShare[];
}

export interface PreviewList {
  previews: Preview[];
  idle_minutes?: number;
  archive_days?: number;
}

export const previewEndpoints = (api: Transport) => ({
  listPreviews: () => api.req<PreviewList>('GET', '/bolm/previews'),
  getPreview: async (preview: string) => api.req<Preview>('GET', path`/bolm/previews/${preview}`),
  /** Yields an address that opens the preview for this person. */
  openPreview: async (preview: string) =>
    member<string>(await api.req('POST', path`/bolm/previews/${preview}/open`), 'url'),
  openPreviewByHost: async (host: string, target: string) =>
    member<string>(await api.req('POST', path`/bolm/previews/host/${host}/open`, { to: target }), 'url'),
  sharePreview: async (preview: string, lifetime: ShareLifetime) =>
    api.req<PreviewShare>('POST', path`/bolm/previews/${preview}/shares`, { expires_in: lifetime }),
  revokePreviewShare: async (preview: string, share: string): Promise<void> => {
    await api.req('DELETE', path`/bolm/previews/${preview}/shares/${share}`);
  },
  /** Not restored: the service has passed the request on to the agent. */
  restartPreview: async (preview: string) => {
    const answer = await api.req('POST', path`/bolm/previews/${preview}/restart`);
    return { restored: Boolean(member(answer, 'restored')) };
  },
  stopPreview: async (preview: string) =>
    member<Preview>(await api.req('POST', path`/bolm/previews/${preview}/stop`), 'preview'),
  deletePreview: async (preview: string): Promise<void> => {
    await api.req('DELETE', path`/bolm/previews/${preview}`);
  },
});
