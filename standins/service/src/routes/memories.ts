/*
 * Serves the memories of the current context and keeps their earlier versions. `shelf` returns the
 * stored list itself, and writes change that list and its entries in place, then call
 * `notifyChange`. Replaced texts go to `world.revisions` under the entry's id. An entry with
 * `proposal_for` suggests a new text for the entry of that name; accepting it rewrites the target
 * and drops the proposal.
 */
import { z } from 'zod';
import type { MemoryEntry, MemoryOrigin, MemoryRevision } from '@/lib/records/memories';
import { demoLinks } from '../demo/memories';
import type { Call } from '../http/call';
import { notFound, ServiceError } from '../http/errors';
import { del, get, post, put, type Route } from '../http/route';

const BY_PERSON: MemoryOrigin = { type: 'user' };

const record = z.object({
  name: z.string().trim().min(1).max(80),
  type: z.enum(['user', 'feedback', 'project', 'reference']),
  description: z.string().trim().min(1),
  content: z.string().trim().min(1),
  confidence: z.enum(['confirmed', 'inferred', 'intuition']),
});

const shelf = (call: Call): MemoryEntry[] => call.world.memoriesOf(call.user.id, call.org);

function entryOf(call: Call): MemoryEntry {
  const entry = shelf(call).find(({ id }) => id === call.param('memory'));
  if (!entry) throw notFound('Memory not found');
  return entry;
}

function notifyChange(call: Call) {
  // In an organisation the push goes out by organisation and names no user; otherwise it is for
  // the caller alone.
  call.service.push('memory.changed', {}, { org: call.org, user: call.org ? undefined : call.user.id });
}

/**
 * Names are unique regardless of case, so `Tone` blocks `tone`. Passing the entry itself as `own`
 * lets an edit keep its name, and proposals don't count as holders of a name.
 */
function refuseTaken(call: Call, name: string, own?: MemoryEntry) {
  const taken = shelf(call).some(
    (entry) => entry !== own && !entry.proposal_for && entry.name.toLowerCase() === name.toLowerCase(),
  );
  if (taken) throw new ServiceError(409, 'name_exists', 'This name is taken.');
}

function rewrite(call: Call, entry: MemoryEntry, values: Partial<MemoryEntry>, by: MemoryOrigin | null) {
  // Must be copied before `Object.assign` below, which overwrites these fields. Name, type and
  // confidence are not part of a revision.
  const old: MemoryRevision = {
    version: entry.version,
    written_by: entry.updated_by,
    superseded_at: call.world.now(),
    description: entry.description,
    content: entry.content,
  };
  // The newest revision comes first.
  call.world.revisions.set(entry.id, [old, ...(call.world.revisions.get(entry.id) ?? [])]);
  // The counters come last and so win over `values`. An entry at version 3 with 2 revisions moves
  // to version 4 with 3.
  Object.assign(entry, values, {
    version: entry.version + 1,
    revision_count: entry.revision_count + 1,
    updated_at: call.world.now(),
    updated_by: by,
  });
}

/**
 * The entry must come from the same shelf: for a foreign one `indexOf` gives -1, and `splice`
 * would remove the last entry instead.
 */
function drop(call: Call, entry: MemoryEntry) {
  const all = shelf(call);
  all.splice(all.indexOf(entry), 1);
}

/** Routes for the memories that people and agents of a context share. */
export const memoryRoutes: Route[] = [
  get('/bolm/memories', (call) => ({ memories: shelf(call) })),
  get('/bolm/memories/graph', () => ({ links: demoLinks })),
  post('/bolm/memories/reset', (call) => {
    // `splice(0)` empties the stored list in place and returns what it removed, which gives the
    // count. Assigning a new array to a variable would leave the stored one full.
    const deleted = shelf(call).splice(0).length;
    notifyChange(call);
    return { deleted };
  }),
  post('/bolm/memories', (call) => {
    const values = call.body(record);
    refuseTaken(call, values.name);
    // Read once, so that a new entry has equal times of creation and update.
    const now = call.world.now();
    const entry: MemoryEntry = {
      id: call.world.id('mem'),
      ...values,
      origin: BY_PERSON,
      updated_by: BY_PERSON,
      created_at: now,
      updated_at: now,
      version: 1,
      revision_count: 0,
    };
    shelf(call).push(entry);
    notifyChange(call);
    return { memory: entry };
  }),
  get('/bolm/memories/:memory', (call) => {
    const entry = entryOf(call);
    return { memory: entry, revisions: call.world.revisions.get(entry.id) ?? [] };
  }),
  put('/bolm/memories/:memory', (call) => {
    const entry = entryOf(call);
    const values = call.body(record);
    // Comes before `rewrite`, so a taken name leaves neither a revision nor a half-made change.
    refuseTaken(call, values.name, entry);
    rewrite(call, entry, values, BY_PERSON);
    notifyChange(call);
    return { memory: entry };
  }),
  del('/bolm/memories/:memory', (call) => {
    drop(call, entryOf(call));
    notifyChange(call);
  }),
  post('/bolm/memories/:memory/accept', (call) => {
    const proposal = entryOf(call);
    // For an entry that is no proposal this is undefined, which equals no name, so the request
    // ends in the 404 below.
    const wanted = proposal.proposal_for?.toLowerCase();
    const target = shelf(call).find((entry) => !entry.proposal_for && entry.name.toLowerCase() === wanted);
    // Thrown before anything is written: the proposal stays on the shelf when its target is gone.
    if (!target) throw notFound('The entry no longer exists.');
    // Only the texts move over; the target keeps its name, type and confidence. The proposal's
    // origin becomes the author of the new version.
    const { description, content, origin } = proposal;
    rewrite(call, target, { description, content }, origin);
    drop(call, proposal);
    notifyChange(call);
  }),
];
