/*
 * Checks memories, their earlier revisions and the links between them. One origin reader serves
 * the creator and the editors, and an unusable origin becomes null.
 */
import type {
  MemoryEntry,
  MemoryLink,
  MemoryOrigin,
  MemoryRevision,
  MemoryWithHistory,
} from '@/lib/records/memories';
import { exactly, id, list, number, orNull, record, text, time } from './reader';

const readOrigin = record<MemoryOrigin>({ type: text }, { agent_id: orNull(id), label: orNull(text) });

export const readMemory = record<MemoryEntry>(
  {
    id,
    name: text,
    type: text,
    description: text,
    content: text,
    confidence: text,
    origin: orNull(readOrigin),
    updated_by: orNull(readOrigin),
    version: number,
    revision_count: number,
  },
  { proposal_for: orNull(text), created_at: time, updated_at: time },
);

const readRevision = record<MemoryRevision>(
  { version: number, written_by: orNull(readOrigin), description: text, content: text },
  { change_reason: orNull(text), superseded_at: time },
);

/**
 * An unusable memory drops the whole answer, an unusable revision only itself.
 */
export const readMemoryWithHistory = record<MemoryWithHistory>(
  { memory: readMemory, revisions: list(readRevision) },
  {},
);

/**
 * A link needs both ends. A weight that isn't a number is removed, because 0 would be a real
 * weight.
 */
export const readMemoryLink = record<MemoryLink>({ a: id, b: id, kind: text }, { weight: exactly('number') });
