import { randomUUID } from 'node:crypto';
import { readFile, rename, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { AuditEntry } from '@shared/bolm-bridge';
import { app } from 'electron';
import { auditArgs, scrubStored } from './audit-redact';

const MAX_ENTRIES = 2000;

/** Oldest first. */
let entries: AuditEntry[] = [];
/** From the first time that something needs them. */
let loaded: Promise<void> | null = null;
/** There is a file that says nothing to us: it is set aside before the first write takes its place. */
let unreadable = false;
let writing: Promise<unknown> = Promise.resolve();
const listeners = new Set<(entry: AuditEntry) => void>();

export const auditLogFile = (): string => join(app.getPath('userData'), 'os-mode-audit.json');
const setAside = () => `${auditLogFile()}.broken`;

export async function addAuditEntry(entry: Omit<AuditEntry, 'id' | 'timestamp'>): Promise<AuditEntry> {
  await loadAuditLog();
  const stored = {
    ...entry,
    args: auditArgs(entry.tool, entry.args),
    id: randomUUID(),
    timestamp: new Date().toISOString(),
  };
  entries = [...entries, stored].slice(-MAX_ENTRIES);
  write().catch((error) => console.warn('[OS] Audit-Log nicht geschrieben:', error));
  announce(stored);
  return stored;
}

export async function finishAuditEntry(
  id: string,
  patch: { durationMs: number; error?: string },
): Promise<void> {
  await loadAuditLog();
  const started = entries.find((entry) => entry.id === id);
  if (!started) return;
  const finished = { ...started, ...patch };
  entries = entries.map((entry) => (entry === started ? finished : entry));
  write().catch(() => {});
  announce(finished);
}

/** The latest, newest first. */
export async function getRecentEntries(count = 200): Promise<AuditEntry[]> {
  await loadAuditLog();
  return entries.slice(-count).reverse();
}

export async function clearAuditLog(): Promise<void> {
  loaded = Promise.resolve();
  entries = [];
  await write().catch(() => {});
  await rm(setAside(), { force: true }).catch(() => {});
}

export function onAuditEntry(listener: (entry: AuditEntry) => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

function announce(entry: AuditEntry): void {
  for (const listener of listeners) listener(entry);
}

/** Reads the log once; after that nothing here has to wait for the disk. */
export function loadAuditLog(): Promise<void> {
  if (loaded) return loaded;
  const reading = read().then((stored) => {
    // Whoever clears the log meanwhile wins.
    if (loaded === reading) entries = stored;
  });
  loaded = reading;
  return reading;
}

async function read(): Promise<AuditEntry[]> {
  try {
    const stored: unknown = JSON.parse(await readFile(auditLogFile(), 'utf8'));
    if (!Array.isArray(stored)) throw new Error('no list');
    return stored.flatMap((entry) => scrubStored(entry) ?? []);
  } catch (error) {
    unreadable = (error as NodeJS.ErrnoException).code !== 'ENOENT';
    if (unreadable) console.warn('[OS] Audit-Log nicht lesbar:', error);
    return [];
  }
}

/** One after another, each with the list as it is then, and through a neighbouring file: never half a log. */
function write(): Promise<void> {
  const next = writing.then(async () => {
    const file = auditLogFile();
    if (unreadable) await rename(file, setAside());
    unreadable = false;
    await writeFile(`${file}.new`, JSON.stringify(entries, null, 1), { mode: 0o600 });
    await rename(`${file}.new`, file);
  });
  writing = next.catch(() => {});
  return next;
}
