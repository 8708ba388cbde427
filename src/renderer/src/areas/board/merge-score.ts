import type { BoardCard } from '@/lib/records/board';
import { isNeedCard } from '@/store/board';

type MergeReason = 'event' | 'thread' | 'place' | 'agent' | 'title' | 'time';

export interface MergeCandidate {
  card: BoardCard;
  score: number;
  /** Strongest first. */
  reasons: MergeReason[];
}

const HOUR = 3_600_000;
const MOST_SUGGESTED = 5;
const STRONG: readonly MergeReason[] = ['thread', 'event', 'title'];

/** Common words that don't identify a matter, spelled as `foldText` returns them. */
const STOP_WORDS = new Set(
  (
    'der die das den dem des ein eine einen einem einer eines und oder aber fur mit von vom zum zur bei auf aus ' +
    'nach uber unter vor ist sind war wird werden noch nicht kein keine auch nur als wie was wer ' +
    'the and for with from into onto that this are were has have not but you your our its about'
  ).split(' '),
);

/** Lower case, without accents, and with "ss" for "ß". */
const foldText = (text: string): string =>
  text
    .toLowerCase()
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .replaceAll('ß', 'ss');

/** Returns the words of a text that can identify a matter, without stop words and very short ones. */
export const matterTokens = (text: string | null | undefined): string[] => [
  ...new Set(
    foldText(text ?? '')
      .split(/[^\p{L}\p{N}]+/u)
      .filter(
        (word) =>
          !STOP_WORDS.has(word) && (/^\d{2,}$/.test(word) || (word.length >= 3 && !/^\d+$/.test(word))),
      ),
  ),
];

function cardActivityTime({ last_message_at, updated_at }: BoardCard): number | null {
  const time = Date.parse(last_message_at ?? updated_at ?? '');
  return Number.isNaN(time) ? null : time;
}

function placeReason(a: BoardCard['place'], b: BoardCard['place']): [MergeReason, number][] {
  if (a.event_session_id && a.event_session_id === b.event_session_id) return [['event', 5]];
  if (!a.channel_id || a.channel_id !== b.channel_id) return [];
  return a.thread_root_id && a.thread_root_id === b.thread_root_id ? [['thread', 5]] : [['place', 2]];
}

function titleWeight(a: BoardCard, b: BoardCard): number {
  const [inA, inB] = [matterTokens(a.title), matterTokens(b.title)];
  const same = inA.filter((token) => inB.includes(token)).length;
  const mostly = same / Math.min(inA.length, inB.length) >= 0.5;
  const weight = same === 0 ? 0 : Math.min(4, mostly ? same + 1 : same);
  const aboutOf = ({ summary, detail }: BoardCard) => matterTokens(`${summary ?? ''} ${detail ?? ''}`);
  const [aboutA, aboutB] = [aboutOf(a), aboutOf(b)];
  const crossing = new Set([
    ...inA.filter((token) => aboutB.includes(token)),
    ...inB.filter((token) => aboutA.includes(token)),
  ]);
  return crossing.size >= 2 ? weight + 1 : weight;
}

function timeWeight(a: BoardCard, b: BoardCard): number {
  const [timeA, timeB] = [cardActivityTime(a), cardActivityTime(b)];
  if (timeA === null || timeB === null) return 0;
  const apart = Math.abs(timeA - timeB);
  if (apart <= 2 * HOUR) return 2;
  return apart <= 24 * HOUR ? 1 : 0;
}

/** Rates how likely two cards are about the same matter, with the reasons. */
export function boardMergeScore(a: BoardCard, b: BoardCard): Omit<MergeCandidate, 'card'> {
  const all: [MergeReason, number][] = [
    ...placeReason(a.place, b.place),
    ['agent', a.agent_ids.some((id) => b.agent_ids.includes(id)) ? 2 : 0],
    ['title', titleWeight(a, b)],
    ['time', timeWeight(a, b)],
  ];
  const found = all.filter(([, weight]) => weight > 0).sort(([, x], [, y]) => y - x);
  return {
    score: found.reduce((sum, [, weight]) => sum + weight, 0),
    reasons: found.map(([reason]) => reason),
  };
}

const isSuggested = ({ score, reasons }: MergeCandidate): boolean =>
  score >= 6 || (score >= 4 && reasons.some((reason) => STRONG.includes(reason)));

/** Returns the open cards that can be merged with this one: the likeliest first, then the rest by last activity. */
export function boardMergeCandidates(card: BoardCard, cards: readonly BoardCard[]) {
  const newestFirst = cards
    .filter((other) => other.id !== card.id && !isNeedCard(other) && other.stored_state !== 'done')
    .map((other): MergeCandidate => ({ card: other, ...boardMergeScore(card, other) }))
    .sort((a, b) => (cardActivityTime(b.card) ?? 0) - (cardActivityTime(a.card) ?? 0));
  const suggested = newestFirst
    .filter(isSuggested)
    .sort((a, b) => b.score - a.score)
    .slice(0, MOST_SUGGESTED);
  return { suggested, rest: newestFirst.filter((candidate) => !suggested.includes(candidate)) };
}

/** Whether every word of the query occurs in one of the fields, regardless of case and accents. */
export function matchesAllWords(query: string, fields: readonly (string | null | undefined)[]): boolean {
  const text = foldText(fields.filter(Boolean).join('\n'));
  return foldText(query)
    .split(/\s+/)
    .every((word) => text.includes(word));
}
