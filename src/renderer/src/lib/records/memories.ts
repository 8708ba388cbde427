export interface MemoryOrigin {
  type: 'user' | 'agent' | 'brain' | 'chat' | (string & {});
  agent_id?: string | null;
  label?: string | null;
}

export interface MemoryEntry {
  id: string;
  name: string;
  type: string;
  description: string;
  content: string;
  confidence: string;
  /** The name of the entry for which this one proposes a new text. */
  proposal_for?: string | null;
  origin: MemoryOrigin | null;
  updated_by: MemoryOrigin | null;
  created_at?: string;
  updated_at?: string;
  version: number;
  revision_count: number;
}

export interface MemoryRevision {
  version: number;
  change_reason?: string | null;
  written_by: MemoryOrigin | null;
  superseded_at?: string;
  description: string;
  content: string;
}

/** One entry with its earlier versions. */
export interface MemoryWithHistory {
  memory: MemoryEntry;
  revisions: MemoryRevision[];
}

export interface MemoryLink {
  a: string;
  b: string;
  kind: 'linked' | 'similar' | (string & {});
  weight?: number;
}
