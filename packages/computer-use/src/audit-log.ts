import { randomUUID } from 'node:crypto';
import { readFile, rename, rm } from 'node:fs/promises';
import { join } from 'node:path';
import { writeAtomically } from '@shared/application/write-atomically';
import type { AuditEntry } from '@shared/bolm-bridge';
import { app } from 'electron';
import { auditArgs, scrubStored, withShortTexts } from './audit-redact';
import { isCurrentOwner, NOBODY, ownerOf, ownerOfWork } from './device/owner';

const MAX_ENTRIES = 2000;
const RETRY_MS = 2000;
const LONGEST_WAIT_MS = 1000;

/** Whether an entry is minor: an automatic refusal or an on-screen hint. Their number per minute isn't limited. */
const isMinor = ({ approvalMethod, tool }: AuditEntry): boolean =>
  approvalMethod === 'blocked' || tool === 'os_screen_ui';

/** Oldest first. */
let entries: AuditEntry[] = [];
/** Resolves once the file has been read. Null until the log is first needed. */
let loaded: Promise<void> | null = null;
/** The file exists but is unreadable. The first write renames it before replacing it. */
let unreadable = false;
let writing: Promise<unknown> = Promise.resolve();
/** A queued write that hasn't started yet. It will include every change made until it starts. */
let nextWrite: Promise<void> | null = null;
/** People whose entries are dropped when the file is read. `NOBODY` owns old entries that belong to no known person. */
const cleared = new Set([NOBODY]);
const deletedOwners = new Set<string | undefined>();
/** Cleared entries are still on the disk. */
let mustErase = false;
const listeners = new Set<(entry: AuditEntry) => void>();

export const auditLogFile = (): string => join(app.getPath('userData'), 'os-mode-audit.json');
const setAside = () => `${auditLogFile()}.broken`;

export async function addAuditEntry(entry: Omit<AuditEntry, 'id' | 'timestamp'>): Promise<AuditEntry> {
  await loadAuditLog();
  const added: AuditEntry = {
    ...withShortTexts(entry),
    args: auditArgs(entry.tool, entry.args),
    userId: ownerOfWork(),
    id: randomUUID(),
    timestamp: new Date().toISOString(),
  };
  const before = entry.approved ? undefined : entries.findLast((other) => isSameRefusal(other, added));
  const stored = before ? { ...added, id: before.id, times: (before.times ?? 1) + 1 } : added;
  entries = [...entries.filter((other) => other !== before), stored];
  while (entries.length > MAX_ENTRIES) entries = withoutOldest(entries, stored);
  write().catch((error) => console.warn('[OS] Audit-Log nicht geschrieben:', error));
  announce(stored);
  return stored;
}

const isSameRefusal = (one: AuditEntry, other: AuditEntry): boolean =>
  !one.approved &&
  one.runId !== null &&
  one.runId === other.runId &&
  one.tool === other.tool &&
  one.agentId === other.agentId &&
  one.error === other.error &&
  JSON.stringify(one.args) === JSON.stringify(other.args);

/** Removes the oldest entry. Minor entries take up at most half of a full log and never push out declined requests. */
function withoutOldest(list: AuditEntry[], added: AuditEntry): AuditEntry[] {
  const minor = list.filter(isMinor);
  const others = isMinor(added) ? list.filter(({ approvalMethod }) => approvalMethod !== 'denied') : list;
  const [oldest] = minor.length > MAX_ENTRIES / 2 ? minor : others;
  return list.filter((entry) => entry !== oldest);
}

export async function finishAuditEntry(
  id: string,
  patch: { durationMs: number; error?: string },
): Promise<void> {
  await loadAuditLog();
  const started = entries.find((entry) => entry.id === id);
  if (!started) return;
  const finished = { ...started, ...withShortTexts(patch) };
  entries = entries.map((entry) => (entry === started ? finished : entry));
  write().catch(() => {});
  announce(finished);
}

/** Waits until the entries so far are on the disk, for a second at most. A failed write also ends the wait. */
export const auditLogStored = (): Promise<unknown> =>
  Promise.race([writing, new Promise((done) => setTimeout(done, LONGEST_WAIT_MS).unref())]);

/** How long a repeated request is recognised. The service repeats unanswered requests, even after this app restarts. */
const ASKED_AGAIN_MS = 600_000;

/** Whether this request has already been started. The log must be loaded. */
export const hasRun = (requestId: string): boolean =>
  entries.some(
    (entry) => entry.requestId === requestId && Date.now() - Date.parse(entry.timestamp) < ASKED_AGAIN_MS,
  );

/** Returns the current person's latest entries, newest first. */
export async function getRecentEntries(count = 200): Promise<AuditEntry[]> {
  await loadAuditLog();
  return entries
    .filter(({ userId }) => isCurrentOwner(userId))
    .slice(-count)
    .reverse();
}

/** Deletes the current person's entries. */
export async function clearAuditLog(): Promise<void> {
  cleared.add(ownerOfWork());
  entries = entries.filter(({ userId }) => !isCurrentOwner(userId));
  await loadAuditLog();
  mustErase = true;
  await writeWithRetry();
  await rm(setAside(), { force: true }).catch(() => {});
}

/** Deletes the entries of a deleted account. Entries that still follow, such as refusals, aren't stored either. */
export function forgetAuditLog(): Promise<void> {
  deletedOwners.add(ownerOfWork());
  return clearAuditLog();
}

/** Writes the log. Retries in the background if that fails, for example because another program locked the file. */
const writeWithRetry = (): Promise<void> =>
  write().catch(() => void setTimeout(writeWithRetry, RETRY_MS).unref());

export function onAuditEntry(listener: (entry: AuditEntry) => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

function announce(entry: AuditEntry): void {
  for (const listener of listeners) listener(entry);
}

/** Reads the log from the disk, only once. Later calls return the same promise. */
export function loadAuditLog(): Promise<void> {
  if (loaded) return loaded;
  loaded = read().then((stored) => {
    entries = stored.filter(({ userId }) => !cleared.has(ownerOf(userId)));
    if (entries.length === stored.length) return;
    mustErase = true;
    void writeWithRetry();
  });
  return loaded;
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

/** Queues a write of the log. Each write starts after the previous one, with the entries that exist by then. */
function write(): Promise<void> {
  if (nextWrite) return nextWrite;
  const next = writing.then(async () => {
    nextWrite = null;
    const file = auditLogFile();
    if (unreadable) await rename(file, setAside());
    unreadable = false;
    const text = JSON.stringify(
      entries.filter(({ userId }) => !deletedOwners.has(userId)),
      null,
      1,
    );
    const replace = () => writeAtomically(file, text, 0o600);
    const erases = mustErase;
    mustErase = false;
    // On a full disk there may be room for the new log only once the old one is deleted.
    const deleteAndReplace = () => rm(file, { force: true }).then(replace);
    await (erases ? replace().catch(deleteAndReplace) : replace()).catch((error) => {
      mustErase ||= erases;
      throw error;
    });
  });
  nextWrite = next;
  writing = next.catch(() => {});
  return next;
}
