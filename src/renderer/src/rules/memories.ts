/** In the order in which groups, tabs, filters and legends list them. */
export const MEMORY_TYPES = ['user', 'feedback', 'project', 'reference'] as const;
export type MemoryType = (typeof MEMORY_TYPES)[number];

export const MEMORY_CONFIDENCES = ['confirmed', 'inferred', 'intuition'] as const;
export type MemoryConfidence = (typeof MEMORY_CONFIDENCES)[number];

export const normalizeMemoryType = (type: string | null | undefined): MemoryType =>
  MEMORY_TYPES.find((known) => known === type) ?? 'reference';

export const normalizeConfidence = (confidence: string | null | undefined): MemoryConfidence =>
  MEMORY_CONFIDENCES.find((known) => known === confidence) ?? 'inferred';

/**
 * Returns the key of the text that says who wrote a memory, if it was a person. In an organisation, the service doesn't
 * say which member it was.
 */
export const memoryWriterKey = (orgId: string | null) =>
  orgId === null ? 'memory.by.user' : 'memory.by.member';
