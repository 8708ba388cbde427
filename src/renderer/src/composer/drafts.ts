import { readStored, writeStored } from '@/lib/page-storage';
import { untilKnown } from './until-known';

/** Far more than can be sent: what the storage holds of a longer one never looks ready to go. */
const DRAFT_MAX_CHARS = 500_000;
/** The storage takes some five million for everything. */
const ALL_MAX_CHARS = 1_000_000;
const PLACES_MAX = 100;
/** A longer one may find no room there. */
const SURELY_STORED_CHARS = ALL_MAX_CHARS / PLACES_MAX;
const LIFETIME_MS = 30 * 24 * 60 * 60 * 1000;

interface Draft {
  text: string;
  /** When it was last saved, in ms. */
  at: number;
}

/** Those that the storage may not hold whole stay so as long as the application runs. */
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

/** Where the first words to an agent wait for their conversation. */
export const firstWordsPlace = (agentId: string): string => `agent-${agentId}`;

const joined = (...texts: string[]): string => texts.filter(Boolean).join('\n\n');

/** Without a person, what was written here since the session began. */
export function loadDraft(userId: string | undefined, place: string): string {
  const written = ownerless();
  if (!userId) return written.get(place) ?? '';
  // Now it is known whose these are. Nobody has seen yet what waited in their places.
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

/** Puts the text below what waits in the other place already. */
export function moveDraft(userId: string | undefined, from: string, to: string): void {
  const text = loadDraft(userId, from);
  if (!text) return;
  saveDraft(userId, to, joined(loadDraft(userId, to), text));
  clearDraft(userId, from);
}

export const clearDraft = (userId: string | undefined, place: string): void => saveDraft(userId, place, '');
