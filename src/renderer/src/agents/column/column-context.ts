import { createContext, use } from 'react';
import type { AgentPatch } from '@/lib/api/agents';
import type { AgentDetail } from '@/lib/records/agents';
import type { AgentPageId } from './page-stack';

/** Saves at once and offers to take it back; false when it failed, or one before it that was still under way. */
export type SaveFields = (fields: AgentPatch, message: string, undo?: AgentPatch) => Promise<boolean>;

export interface PageForm {
  dirty: boolean;
  /** Nothing can be discarded until the service has answered. */
  saving: boolean;
}

/** What every page of an agent's column can use. */
export interface AgentColumnContext {
  agentId: string;
  /** The agent's whole record; null until it is loaded. */
  detail: AgentDetail | null;
  loadError: unknown;
  /** Resolves once the answer is shown, or the failure in `loadError`. */
  reload: () => Promise<void>;
  /** Lays the fields over `detail`. */
  merge: (fields: Partial<AgentDetail>) => void;
  patch: SaveFields;
  /** `itemKey` names the thing that the page is about; null is a new one, and left out the last one stays. */
  go: (page: AgentPageId, options?: { itemKey?: string | null }) => void;
  back: () => void;
  close: () => void;
  /** What the page's form holds; null once there is none. */
  setForm: (form: PageForm | null) => void;
  /** The page's work is done: back, or where the person wanted to go meanwhile. */
  finish: () => void;
  itemKey: string | null;
  /** The version of the instructions that the person came to see. */
  versionId: string | null;
  /** Has the organisation confirm a runtime, and then tries again. */
  askAck: (runtime: string, retry: () => void) => void;
}

export const ColumnContext = createContext<AgentColumnContext | null>(null);

export function useCol(): AgentColumnContext {
  const column = use(ColumnContext);
  if (!column) throw new Error('useCol outside AgentColumn');
  return column;
}
