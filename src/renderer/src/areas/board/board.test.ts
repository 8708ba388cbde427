/*
 * Pins down the board's rules as plain functions, without rendering: scoring and listing merge
 * candidates, counting filter facets, reopening cards, reading stored folds and shortening texts.
 * `card` builds a small valid card from an id and the fields that matter to a test, and `active`
 * sets its last activity in hours from a fixed noon. The tables give inputs next to results, so a
 * changed weight or limit shows up as a single failing row.
 */
import { expect, test } from 'vitest';
import type { BoardCard } from '@/lib/records/board';
import { reopenTargetState } from '@/store/board';
import { detailLines, shortenAtWord } from './cards';
import { boardFacets, boardFilterMatch, EMPTY_BOARD_FILTER } from './filter';
import { boardMergeCandidates, boardMergeScore, matchesAllWords, matterTokens } from './merge-score';
import { readFolds } from './use-board-folds';

const HOUR = 3_600_000;
const NOON = Date.parse('2026-05-04T12:00:00Z');

/**
 * `place` is partial as well, so a test can name one field of it and keep the defaults for the
 * others.
 */
type Change = Partial<Omit<BoardCard, 'place'>> & { place?: Partial<BoardCard['place']> };
/**
 * `place` is taken out before the spread; left inside `change`, a partial place would overwrite
 * the completed one. The title defaults to the id.
 */
const card = (id: string, { place, ...change }: Change = {}): BoardCard => ({
  id,
  title: id,
  state: 'working',
  agent_ids: [],
  needs: [],
  place: { kind: 'channel', channel_id: null, ...place },
  ...change,
});
const active = (hours: number) => ({ last_message_at: new Date(NOON + hours * HOUR).toISOString() });

// Scores add up: one hour apart is worth 2, as the row with two hours shows, so the same thread
// accounts for 5 of the 7. A shared thread is reported instead of the shared place. The limits are
// inclusive: exactly two hours still gives 2, and 3.6 seconds more gives 1.
test.each<[string, Change, Change, number, string[]]>([
  [
    'the same thread',
    { title: 'Alpha', ...active(0), place: { channel_id: 'c', thread_root_id: 't' } },
    { title: 'Beta', ...active(1), place: { channel_id: 'c', thread_root_id: 't' } },
    7,
    ['thread', 'time'],
  ],
  [
    'the same channel, the same agent and similar titles',
    { title: 'Rechnung März Büromöbel', agent_ids: ['a'], place: { channel_id: 'c' } },
    { title: 'Rechnung Büromöbel bezahlt', agent_ids: ['a'], place: { channel_id: 'c' } },
    7,
    ['title', 'place', 'agent'],
  ],
  ['activity two hours apart', active(0), active(2), 2, ['time']],
  ['activity slightly more than two hours apart', active(0), active(2.001), 1, ['time']],
  ['activity more than a day apart', active(0), active(24.001), 0, []],
  [
    'the same event',
    { place: { event_session_id: 'e' } },
    { place: { event_session_id: 'e' } },
    5,
    ['event'],
  ],
  [
    "title words in the other card's text",
    { title: 'Teppich', summary: 'Für die Messe' },
    { title: 'Messe', detail: 'Der Teppich fehlt' },
    1,
    ['title'],
  ],
])('rates how likely two cards are about the same matter: %s', (_, a, b, score, reasons) => {
  // Rows without a title use the ids as titles, so the two ids must not have a word in common.
  expect(boardMergeScore(card('one1', a), card('two2', b))).toEqual({ score, reasons });
  // Swapping the cards must not change the score; the reasons are not compared in this direction.
  expect(boardMergeScore(card('two2', b), card('one1', a))).toMatchObject({ score });
});

test('the five likeliest open cards are suggested, the other ones are listed by last activity', () => {
  const place = { channel_id: 'c', thread_root_id: 't' };
  // All seven share the thread, and their activity lies 0 to 36 minutes after noon. With equal
  // scores the latest comes first, so card6 to card2 are suggested and card1 and card0 move to the
  // rest.
  const likely = Array.from({ length: 7 }, (_, n) => card(`card${n}`, { place, ...active(n / 10) }));
  // 'need:1' and 'over' lie in the same thread and would score well, yet appear in neither list:
  // one is recognised by its id, the other is stored as done. 'quiet' has no activity and comes
  // last.
  const others = [card('quiet'), card('need:1', { place }), card('over', { place, stored_state: 'done' })];
  const own = card('own', { place, ...active(0) });
  const { suggested, rest } = boardMergeCandidates(own, [own, ...others, ...likely]);
  expect(suggested.map((each) => each.card.id)).toEqual(['card6', 'card5', 'card4', 'card3', 'card2']);
  expect(rest.map((each) => each.card.id)).toEqual(['card1', 'card0', 'quiet']);
});

test('matching ignores accents, and titles are compared without stop words', () => {
  // 'Straße' becomes 'strasse', and B7 and Q3 drop out although the number 42 stays.
  expect(matterTokens('Das Angebot für 2024 ist da, Straße B7, 42 und Q3')).toEqual([
    'angebot',
    '2024',
    'strasse',
    '42',
  ]);
  // The words may be spread over different texts and a null text is skipped, but one word without
  // a match is enough to fail.
  expect(matchesAllWords('plan buromobel', ['Büromöbel', null, 'Der Plan'])).toBe(true);
  expect(matchesAllWords('plan stuhl', ['Büromöbel', 'Der Plan'])).toBe(false);
});

test('a facet counts the cards that the other two facets let through, and keeps its chosen values', () => {
  const cards = [
    card('1', { state: 'waiting', agent_ids: ['ida'], place: { channel_id: 'shop' } }),
    card('2', { agent_ids: ['mats', 'ida'], place: { channel_id: 'lager' } }),
    card('3', { agent_ids: ['mats'], place: { channel_id: 'lager' } }),
  ];
  // No card has the agent 'gone', so this filter lets nothing through.
  const filter = { ...EMPTY_BOARD_FILTER, states: ['waiting' as const], agents: ['gone'] };
  expect(cards.filter((each) => boardFilterMatch(each, filter))).toEqual([]);
  // Each facet leaves out its own choice. The states are counted under the agent 'gone', which
  // gives 0 three times, though all three stay listed. The agents are counted under 'waiting',
  // which leaves card 1 and so 'ida'; 'gone' stays because it is chosen. The places are subject to
  // both choices, so none remain.
  expect(boardFacets(cards, filter)).toEqual({
    states: ['waiting', 'working', 'done'].map((value) => ({ value, n: 0 })),
    agents: [
      { value: 'ida', n: 1 },
      { value: 'gone', n: 0 },
    ],
    places: [],
  });
  expect(boardFacets(cards, EMPTY_BOARD_FILTER).places).toEqual([
    { value: 'lager', n: 2 },
    { value: 'shop', n: 1 },
  ]);
});

// The stored state wins over the shown one, and a null falls back to the shown one. If the outcome
// would be 'done', the card reopens as working.
test.each([
  ['waiting', 'done', 'waiting'],
  ['done', 'done', 'working'],
  [null, 'waiting', 'waiting'],
  [null, 'done', 'working'],
] as const)('a card stored as %s and shown as %s reopens as %s', (stored_state, state, target) => {
  expect(reopenTargetState(card('1', { stored_state, state }))).toBe(target);
});

test('invalid stored folds are ignored', () => {
  // One bad entry does not spoil the others: 'ajar' is no valid value and 'other' no known key,
  // but 'done' is kept.
  expect(readFolds('{"done":"open","waiting":"ajar","other":"closed"}')).toEqual({ done: 'open' });
  // Missing text, valid JSON that is no object and broken JSON all give an empty result instead of
  // an error.
  for (const text of [null, '7', 'null', '{']) expect(readFolds(text)).toEqual({});
});

test('titles are cut between words unless that removes too much, and details lose their bullets', () => {
  // Cutting at the only space would leave 20 of 48 characters, so the long word is split: 20, the
  // space and 27 make 48. The ellipsis comes on top of the limit.
  expect(shortenAtWord(`${'a'.repeat(20)} ${'b'.repeat(60)}`, 48)).toBe(
    `${'a'.repeat(20)} ${'b'.repeat(27)} …`,
  );
  // Here the cut between words leaves 39 characters, which is enough, and the comma before it goes
  // too.
  expect(shortenAtWord(`${'a'.repeat(39)}, ${'b'.repeat(60)}`, 48)).toBe(`${'a'.repeat(39)} …`);
  // A bullet is removed with or without a space after it, blank lines vanish, and both kinds of
  // line ending separate lines.
  expect(detailLines(card('1', { detail: '- eins\n\n*zwei\r\ndrei' }))).toEqual(['eins', 'zwei', 'drei']);
});
