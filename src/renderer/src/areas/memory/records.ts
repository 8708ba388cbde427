/*
 * Turns memory entries into what the views show: labels, titles, origin texts, and lists that are
 * filtered, sorted and grouped. The settings list narrows its entries with filterMemories first
 * and passes the result to groupMemories. The text for an entry written by the user also depends
 * on the organisation that is current in the store.
 */
import type { MemoryEntry, MemoryOrigin } from '@/lib/records/memories';
import { translate } from '@/lib/texts/translate';
import {
  MEMORY_TYPES,
  type MemoryConfidence,
  type MemoryType,
  memoryWriterKey,
  normalizeConfidence,
  normalizeMemoryType,
} from '@/rules/memories';
import { getState } from '@/store/state';
import './texts';

export const memoryTypeLabel = (type: string | null | undefined): string =>
  translate(`memory.type.${normalizeMemoryType(type)}`);

export const memoryConfidenceLabel = (confidence: string | null | undefined): string =>
  translate(`memory.conf.${normalizeConfidence(confidence)}`);

export const isProposal = (entry: MemoryEntry): boolean => Boolean(entry.proposal_for);

/** Returns everything that the person agrees to by accepting a proposal. */
export const proposedText = ({ id, description, content }: MemoryEntry): string =>
  [id, description, content].join('\n');

/** Returns the name to show. A proposal is named after the entry that it would change. */
export const memoryTitle = (entry: MemoryEntry): string =>
  entry.proposal_for ? translate('memory.proposalFor', { name: entry.proposal_for }) : entry.name;

type AgentName = (agentId: string) => string | undefined;

/**
 * Prefers the looked-up name over the label stored with the origin. An empty name or label counts
 * as missing, so the result is undefined, never ''.
 */
const originAgent = (origin: MemoryOrigin, agentName: AgentName): string | undefined =>
  (origin.agent_id && agentName(origin.agent_id)) || origin.label || undefined;

/**
 * A missing origin and an unlisted type share the default text. An agent with neither a name nor a
 * label gets a text of its own.
 */
export function memoryOriginText(origin: MemoryOrigin | null | undefined, agentName: AgentName): string {
  switch (origin?.type) {
    case 'user':
      return translate(memoryWriterKey(getState().contextOrgId));
    case 'agent': {
      const name = originAgent(origin, agentName);
      return name ? translate('memory.by.agent', { name }) : translate('memory.by.agentGone');
    }
    case 'brain':
      return translate('memory.by.brain');
    case 'chat':
      return translate('memory.by.chat');
    default:
      return translate('memory.by.unknown');
  }
}

/** Returns the name of an origin as the subject of a sentence. */
export const memoryOriginName = (origin: MemoryOrigin | null | undefined, agentName: AgentName): string =>
  (origin?.type === 'agent' && originAgent(origin, agentName)) || memoryOriginText(origin, agentName);

/**
 * Expects the query in lower case, because only the entry's texts are converted here.
 */
const includesText = (entry: MemoryEntry, query: string): boolean =>
  [entry.name, entry.description, entry.content].some((text) => text.toLowerCase().includes(query));

/**
 * A blank query matches every entry. Otherwise ' PRI ' becomes 'pri' and finds 'Prices'.
 */
export function memoryMatchesQuery(entry: MemoryEntry, query: string): boolean {
  const wanted = query.trim().toLowerCase();
  return !wanted || includesText(entry, wanted);
}

const byName = (a: MemoryEntry, b: MemoryEntry): number => a.name.localeCompare(b.name);

interface MemoryGroup {
  key: 'proposals' | MemoryType;
  items: MemoryEntry[];
}

/**
 * Puts proposals first, then one group per type in the order of MEMORY_TYPES. A proposal also has
 * a type, but it is left out of the type groups so that it isn't listed twice. Groups without
 * entries are dropped, so no entries give an empty array.
 */
export function groupMemories(entries: readonly MemoryEntry[]): MemoryGroup[] {
  // Sorting a copy leaves the caller's array as it was, and the filters below keep the order by
  // name.
  const sorted = entries.toSorted(byName);
  const groups: MemoryGroup[] = [
    { key: 'proposals', items: sorted.filter(isProposal) },
    ...MEMORY_TYPES.map((key) => ({
      key,
      items: sorted.filter((entry) => !isProposal(entry) && normalizeMemoryType(entry.type) === key),
    })),
  ];
  return groups.filter(({ items }) => items.length > 0);
}

export interface MemoryFilter {
  type: 'all' | MemoryType;
  confidence: 'all' | MemoryConfidence;
  query: string;
}

export const NO_FILTER: MemoryFilter = { type: 'all', confidence: 'all', query: '' };

/**
 * An entry must meet all three conditions; 'all' switches off the one for type or confidence.
 */
export const filterMemories = (entries: readonly MemoryEntry[], filter: MemoryFilter): MemoryEntry[] =>
  entries.filter(
    (entry) =>
      (filter.type === 'all' || entry.type === filter.type) &&
      (filter.confidence === 'all' || entry.confidence === filter.confidence) &&
      memoryMatchesQuery(entry, filter.query),
  );
