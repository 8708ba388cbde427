import { randomUUID } from 'node:crypto';
import { readFile, rename, rm } from 'node:fs/promises';
import { join } from 'node:path';
import { replaceWhole } from '@shared/application/replace-whole';
import type { AuditEntry } from '@shared/bolm-bridge';
import { app } from 'electron';
import { auditArgs, scrubStored, withShortTexts } from './audit-redact';
import { isOfPersonHere, NOBODY, ownerOf, personOfWork } from './device/owner';

const MAX_ENTRIES = 2000;
const AGAIN_MS = 2000;

/** What is refused by itself, and what only shows something on the screen: neither is limited by the minute. */
const isMinor = ({ approvalMethod, tool }: AuditEntry): boolean =>
  approvalMethod === 'blocked' || tool === 'os_screen_ui';

/** Oldest first. */
let entries: AuditEntry[] = [];
/** From the first time that something needs them. */
let loaded: Promise<void> | null = null;
/** There is a file that says nothing to us: it is set aside before the first write takes its place. */
let unreadable = false;
let writing: Promise<unknown> = Promise.resolve();
/** A write that hasn't begun yet: it will hold whatever changes until then. */
let nextWrite: Promise<void> | null = null;
/** Who has cleared the log, perhaps while it was still being read. What is nobody's can be cleared by nobody else. */
const cleared = new Set([NOBODY]);
const gone = new Set<string | undefined>();
/** What was cleared is still on the disk. */
let mustErase = false;
const listeners = new Set<(entry: AuditEntry) => void>();

export const auditLogFile = (): string => join(app.getPath('userData'), 'os-mode-audit.json');
const setAside = () => `${auditLogFile()}.broken`;

export async function addAuditEntry(entry: Omit<AuditEntry, 'id' | 'timestamp'>): Promise<AuditEntry> {
  await loadAuditLog();
  const added: AuditEntry = {
    ...withShortTexts(entry),
    args: auditArgs(entry.tool, entry.args),
    userId: personOfWork(),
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

/** What is minor fills no more than half of a full log, and never pushes out what the person has declined. */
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

/** The service asks again for what it got no answer to, and a restart forgets what was asked. */
const ASKED_AGAIN_MS = 600_000;

/** Of a loaded log. */
export const hasRun = (requestId: string): boolean =>
  entries.some(
    (entry) => entry.requestId === requestId && Date.now() - Date.parse(entry.timestamp) < ASKED_AGAIN_MS,
  );

/** What was done for whoever is here: the latest, newest first. */
export async function getRecentEntries(count = 200): Promise<AuditEntry[]> {
  await loadAuditLog();
  return entries
    .filter(({ userId }) => isOfPersonHere(userId))
    .slice(-count)
    .reverse();
}

/** Takes out what was done for whoever is here. */
export async function clearAuditLog(): Promise<void> {
  cleared.add(personOfWork());
  entries = entries.filter(({ userId }) => !isOfPersonHere(userId));
  await loadAuditLog();
  mustErase = true;
  await writeInTheEnd();
  await rm(setAside(), { force: true }).catch(() => {});
}

/** For good: what an agent is still refused for a person whose account is gone reaches no disk either. */
export function forgetAuditLog(): Promise<void> {
  gone.add(personOfWork());
  return clearAuditLog();
}

/** Another program may hold the file for a moment. */
const writeInTheEnd = (): Promise<void> =>
  write().catch(() => void setTimeout(writeInTheEnd, AGAIN_MS).unref());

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
  loaded = read().then((stored) => {
    entries = stored.filter(({ userId }) => !cleared.has(ownerOf(userId)));
    if (entries.length === stored.length) return;
    mustErase = true;
    void writeInTheEnd();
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

/** One after another, each with the list as it is then, and through a neighbouring file: never half a log. */
function write(): Promise<void> {
  if (nextWrite) return nextWrite;
  const next = writing.then(async () => {
    nextWrite = null;
    const file = auditLogFile();
    if (unreadable) await rename(file, setAside());
    unreadable = false;
    const text = JSON.stringify(
      entries.filter(({ userId }) => !gone.has(userId)),
      null,
      1,
    );
    const replace = () => replaceWhole(file, text, 0o600);
    const erases = mustErase;
    mustErase = false;
    // On a full disk there is room for the new log only once the old one is gone.
    const instead = () => rm(file, { force: true }).then(replace);
    await (erases ? replace().catch(instead) : replace()).catch((error) => {
      mustErase ||= erases;
      throw error;
    });
  });
  nextWrite = next;
  writing = next.catch(() => {});
  return next;
}
