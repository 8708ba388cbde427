import { randomUUID } from 'node:crypto';
import type { AuditEntry } from '@shared/bolm-bridge';

const MAX_ENTRIES = 2000;

/** Oldest first; kept for this run. */
let entries: AuditEntry[] = [];

export async function addAuditEntry(entry: Omit<AuditEntry, 'id' | 'timestamp'>): Promise<AuditEntry> {
  const stored = { ...entry, id: randomUUID(), timestamp: new Date().toISOString() };
  entries = [...entries, stored].slice(-MAX_ENTRIES);
  return stored;
}

/** The latest, newest first. */
export const auditEntries = (count?: number): AuditEntry[] =>
  entries.slice(-Math.min(Math.max(count || 200, 1), MAX_ENTRIES)).reverse();
