import { createContext, use } from 'react';
import type { AgentPatch } from '@/lib/api/agents';
import type { AgentDetail } from '@/lib/records/agents';
import type { AgentPageId } from './page-stack';

/** Saves the fields and offers to undo the change. Resolves to false if the save failed. */
export type SaveFields = (fields: AgentPatch, message: string, undo?: AgentPatch) => Promise<boolean>;

export interface PageForm {
  dirty: boolean;
  /** Whether a save is running. Until it ends, the edits can't be discarded. */
  saving: boolean;
}

/** The data and functions that all pages of an agent's column share. */
export interface AgentColumnContext {
  agentId: string;
  /** The agent's complete record; null until it is loaded. */
  detail: AgentDetail | null;
  loadError: unknown;
  /** Reloads `detail`. Resolves after a failure too, which is then in `loadError`. */
  reload: () => Promise<void>;
  /** Replaces these fields of `detail`. */
  merge: (fields: Partial<AgentDetail>) => void;
  patch: SaveFields;
  /** Opens a page. `itemKey` is the item that it shows; null for a new one. If left out, the last item stays. */
  go: (page: AgentPageId, options?: { itemKey?: string | null }) => void;
  back: () => void;
  close: () => void;
  /** Reports the state of the page's form; null once it is closed. */
  setForm: (form: PageForm | null) => void;
  /** Leaves the page after a save or deletion. Opens what the person chose in the meantime, otherwise goes back. */
  finish: () => void;
  itemKey: string | null;
  /** The version of the instructions for which the column was opened, if any. */
  versionId: string | null;
  /** Asks the organisation to confirm a runtime, and then calls `retry`. */
  askAck: (runtime: string, retry: () => void) => void;
}

export const ColumnContext = createContext<AgentColumnContext | null>(null);

export function useCol(): AgentColumnContext {
  const column = use(ColumnContext);
  if (!column) throw new Error('useCol outside AgentColumn');
  return column;
}
