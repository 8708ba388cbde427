import type { PseudonymMode } from 'bolm-ui/privacy/pseudonym-chip';
import type { PseudonymTerm } from 'bolm-ui/privacy/split-terms';
import { createContext } from 'react';
import type { Agent } from '@/lib/records/agents';
import type { Human } from '@/lib/records/people';

export interface PseudoOptions {
  terms: readonly PseudonymTerm[];
  animate?: boolean;
  /** A new value plays the chips' animation again. */
  replay?: number;
  onReject?: (term: PseudonymTerm) => void;
}

/** The data that rendered elements need from their view. The elements themselves are shared between views. */
export interface MarkdownView {
  doc: boolean;
  agentsBySlug: ReadonlyMap<string, Agent>;
  humansByHandle?: ReadonlyMap<string, Human>;
  myHandle?: string | null;
  pseudo?: PseudoOptions;
  /** How each personal detail is shown, by its real text, so that all chips for the same detail change together. */
  modes: Readonly<Record<string, PseudonymMode>>;
  setMode: (original: string, mode: PseudonymMode) => void;
  onLink: (href: string) => void;
  onMention?: (agent: Agent) => void;
}

export const MarkdownContext = createContext<MarkdownView>({
  doc: false,
  agentsBySlug: new Map(),
  modes: {},
  setMode: () => {},
  onLink: () => {},
});
