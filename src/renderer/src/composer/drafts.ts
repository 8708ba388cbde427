import { readStored, writeStored } from '@/lib/page-storage';
import { untilKnown } from './until-known';

/** Longer drafts are stored up to this length, which is still too long to be sent as a message by mistake. */
const DRAFT_MAX_CHARS = 500_000;
/** The limit for all drafts together. Page storage holds about five million characters in total. */
const ALL_MAX_CHARS = 1_000_000;
const PLACES_MAX = 100;
/** A draft up to this length always fits into the storage. */
const SURELY_STORED_CHARS = ALL_MAX_CHARS / PLACES_MAX;
const LIFETIME_MS = 30 * 24 * 60 * 60 * 1000;

interface Draft {
  text: string;
  /** When it was last saved, in ms. */
  at: number;
}

/** Drafts that may not fit into the storage, kept in full while the page is open. */
const long = new Map<string, string>();
const ownerless = untilKnown<string>();

const storageKey = (userId: string) => `bolm.drafts.v1:${userId}`;

export const draftPlaceKey = (channelId: string, threadRootId: string | null): string =>
  threadRootId ? `${channelId}:${threadRootId}` : channelId;

const isDraft = (value: unknown): value is Draft => {
  const { text, at } = (value ?? {}) as Partial<Draft>;
  return typeof text === 'string' && text.trim() !== '' && typeof at === 'number';
};

function readDrafts(userId: string, now: number): Map<string, Draft> {
  let stored: unknown;
  try {
    stored = JSON.parse(readStored(storageKey(userId)) ?? '{}');
  } catch {
    return new Map();
  }
  if (typeof stored !== 'object' || stored === null || Array.isArray(stored)) return new Map();
  const entries = Object.entries(stored) as [string, unknown][];
  return new Map(
    entries.filter(
      (entry): entry is [string, Draft] => isDraft(entry[1]) && now - entry[1].at <= LIFETIME_MS,
    ),
  );
}

export const findDraft = (userId: string, place: string): string =>
  long.get(`${userId} ${place}`) ?? readDrafts(userId, Date.now()).get(place)?.text ?? '';

/** Returns the drafts of a channel and its threads, by place. */
export function findDraftsIn(userId: string, channelId: string): Map<string, string> {
  const drafts = new Map([...readDrafts(userId, Date.now())].map(([place, { text }]) => [place, text]));
  const owner = `${userId} `;
  for (const [key, text] of long) if (key.startsWith(owner)) drafts.set(key.slice(owner.length), text);
  return new Map([...drafts].filter(([place]) => place === channelId || place.startsWith(`${channelId}:`)));
}

/** Returns the key under which a draft to an agent is stored while there is no conversation with that agent yet. */
export const newConversationPlace = (agentId: string): string => `agent-${agentId}`;

const joined = (...texts: string[]): string => texts.filter(Boolean).join('\n\n');

/** Returns the draft of a place. Until the service has said who the person is, that is only text from this session. */
export function loadDraft(userId: string | undefined, place: string): string {
  const written = ownerless();
  if (!userId) return written.get(place) ?? '';
  // The person is now known. Their saved drafts of these places have not been shown yet, so both texts are joined.
  for (const [early, text] of written) {
    saveDraft(userId, early, joined(findDraft(userId, early), text));
  }
  written.clear();
  return findDraft(userId, place);
}

/** A blank text removes the draft. */
export function saveDraft(userId: string | undefined, place: string, text: string): void {
  if (!userId) {
    if (text.trim()) ownerless().set(place, text);
    else ownerless().delete(place);
    return;
  }
  const now = Date.now();
  if (text.length > SURELY_STORED_CHARS) long.set(`${userId} ${place}`, text);
  else long.delete(`${userId} ${place}`);
  const drafts = readDrafts(userId, now);
  if (text.trim()) drafts.set(place, { text: text.slice(0, DRAFT_MAX_CHARS), at: now });
  else if (!drafts.delete(place)) return;
  let room = ALL_MAX_CHARS;
  const kept = [...drafts]
    .sort(([, a], [, b]) => b.at - a.at)
    .slice(0, PLACES_MAX)
    .sort(([, a], [, b]) => a.text.length - b.text.length)
    .filter(([, { text }]) => {
      room -= text.length;
      return room >= 0;
    });
  writeStored(storageKey(userId), kept.length ? JSON.stringify(Object.fromEntries(kept)) : null);
}

/** Moves a draft to another place, below any draft that is already there. */
export function moveDraft(userId: string | undefined, from: string, to: string): void {
  const text = loadDraft(userId, from);
  if (!text) return;
  saveDraft(userId, to, joined(loadDraft(userId, to), text));
  clearDraft(userId, from);
}

export const clearDraft = (userId: string | undefined, place: string): void => saveDraft(userId, place, '');
