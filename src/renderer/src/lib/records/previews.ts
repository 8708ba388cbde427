export interface PreviewShare {
  id: string;
  url: string;
  expires_at: string;
}

/** A web page that an agent serves while it works on it. */
export interface Preview {
  id: string;
  agent_id: string;
  agent_name?: string | null;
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
  last_accessed_at?: string | null;
}
