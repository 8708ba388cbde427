/*
 * Runs `buildFolds` and `streamRows` one after the other, as the list's rows depend on both. Each
 * case lists its messages as short tuples, `messagesOf` fills them up to whole messages, and
 * `shown` prints the resulting rows as one string. A single comparison thus checks order, looks,
 * group ends, folds and day lines together.
 */
import { expect, test } from 'vitest';
import type { Message } from '@/lib/records/messages';
import { buildFolds, type Span } from './folds';
import { type StreamOptions, streamRows } from './stream-rows';

/** `[id, author, time, fields]`; the author's first letter means a user, an agent or the system. */
type Line = [string, string, string, Partial<Message>?];
const TYPES = { u: 'user', a: 'agent', s: 'system' } as const;

/**
 * The id doubles as the content. `fields` is spread last, so a case can replace any default, even
 * `created_at`.
 */
const messagesOf = (lines: Line[]) =>
  lines.map(([id, author, time, fields]): Message => {
    // A bare time falls on one fixed day; a case that crosses midnight writes the date and a `T`
    // itself.
    const at = time.includes('T') ? time : `2026-03-02T${time}`;
    const type = TYPES[author[0] as 'u' | 'a' | 's'];
    return {
      id,
      channel_id: 'c',
      author: { type, id: type === 'system' ? null : author },
      content: id,
      created_at: at,
      ...fields,
    };
  });

/** Rows as `look:id`; `+` continues the row above, `.` ends its group, `✓` is delivered, `|` begins a day. */
function shown(lines: Line[], options: Partial<StreamOptions> = {}, watched: Span[] = []) {
  // `myId` and the `userId` below must be the same person, or own messages would count as
  // another's in one of the two steps.
  const folds = { mode: 'channel', open: new Set<string>(), watched, myId: 'u-me' } as const;
  const entries = buildFolds(messagesOf(lines), folds);
  const all = { userId: 'u-me', rightAgent: null, showDays: true, pendingAt: null, ...options };
  return streamRows(entries, all)
    .map((row) => {
      if (row.kind === 'day') return '|';
      // A fold prints its reason and how many messages it hides: `fold:event:3` stands for three.
      if (row.kind === 'fold') return `fold:${row.fold.reason}:${row.fold.hidden.length}`;
      const { grouped, look, message, last, status, instrGroup } = row;
      const group = instrGroup ? `×${instrGroup.length}` : '';
      return `${grouped ? '+' : ''}${look ?? 'none'}:${message.id}${group}${last ? '.' : ''}${status ? '✓' : ''}`;
    })
    .join(' ');
}

const instructions = (agent: string) => ({
  meta: { kind: 'instructions_changed', version_id: 'v', agent_id: agent },
});
const event = (id: string) => ({ meta: { event_session_id: id } });

// The first case sits on the limit of 300,000 ms: 299,999 ms after message 1, message 2 joins, but
// message 3 comes exactly 300,000 ms after message 2 and doesn't. The gap counts from the message
// before, not from the group's start. In the schedule case, message 1 lacks its `.` because the
// answer continues its group, yet the answer has no `+`, as twenty minutes lie between them. In
// the last case, the fold starts without a valid time and so without a day line; the day is then
// taken from its last message, so message 5 adds none either.
test.each<[string, Line[], string]>([
  [
    'messages less than five minutes apart are a group',
    [
      ['1', 'u-a', '10:00:00'],
      ['2', 'u-a', '10:04:59.999'],
      ['3', 'u-a', '10:09:59.999'],
    ],
    '| human:1 +human:2. human:3.',
  ],
  [
    'a new day, a reply and a deleted message end a group',
    [
      ['1', 'u-a', '23:59:30'],
      ['2', 'u-a', '2026-03-03T00:00:10', { reply_count: 1 }],
      ['3', 'u-a', '2026-03-03T00:00:20'],
      ['4', 'u-a', '2026-03-03T00:00:30', { deleted: true }],
      ['5', 'u-a', '2026-03-03T00:00:40'],
    ],
    '| human:1. | human:2. human:3. none:4. human:5.',
  ],
  [
    'an agent’s answer to its schedule joins the group of the schedule',
    [
      ['1', 's', '10:00', { meta: { schedule: true, agent_id: 'a-1' } }],
      ['2', 'a-1', '10:20', event('e')],
      ['3', 'a-1', '10:21', event('f')],
    ],
    '| agent:1 agent:2. agent:3.',
  ],
  [
    'consecutive changes of one agent’s instructions are one row',
    [
      ['1', 's', '10:00', instructions('a-1')],
      ['2', 's', '11:00', instructions('a-1')],
      ['3', 's', '12:00', instructions('a-2')],
      ['4', 's', '13:00', instructions('a-1')],
    ],
    '| none:1×2. none:3×1. none:4×1.',
  ],
  [
    'updates of one event are folded, except for the latest',
    [
      ['1', 'a-1', '10:00', event('e')],
      ['2', 'a-1', '10:01', event('e')],
      ['3', 'a-1', '10:02', event('e')],
      ['4', 'a-1', '10:03', event('e')],
      ['5', 'u-me', '10:04'],
    ],
    '| fold:event:3 agent:4. mine:5.✓',
  ],
  [
    'a message with an invalid time is not lost',
    [
      ['1', 'a-1', '10:00', { ...event('e'), created_at: '' }],
      ['2', 'a-1', '10:01', event('e')],
      ['3', 'a-1', '10:02', event('e')],
      ['4', 'a-1', '10:03', event('e')],
      ['5', 'a-1', '10:04', event('e')],
    ],
    'fold:event:4 agent:5.',
  ],
])('%s', (_name, lines, expected) => expect(shown(lines)).toBe(expected));

test('updates that arrive while the person can see the list are not folded', () => {
  // Seven updates of one event, a minute apart from 10:01 to 10:07.
  const lines = [1, 2, 3, 4, 5, 6, 7].map((n): Line => [`${n}`, 'a-1', `10:0${n}`, event('e')]);
  const at = (time: string) => Date.parse(`2026-03-02T${time}`);
  // A period that is still going on ends at Infinity, as in `useVisiblePeriods`.
  const since = (time: string): Span[] => [[at(time), Infinity]];
  // All five came before 10:05:30, so four are folded and the latest stays.
  expect(shown(lines.slice(0, 5), {}, since('10:05:30'))).toBe('| fold:event:4 agent:5.');
  // Messages 6 and 7 arrive in sight. The fold keeps its four, and message 5 stays a row although
  // it is no longer the latest.
  expect(shown(lines, {}, since('10:05:30'))).toBe('| fold:event:4 agent:5 +agent:6 +agent:7.');
  // Only three messages precede 10:03:30, and they stay rows. Given a string, `toMatch` looks for
  // it as plain text, so the `|` is no pattern.
  expect(shown(lines, {}, since('10:03:30'))).toMatch('| agent:1 +agent:2 +agent:3 ');
  // The window was hidden for a while.
  const away: Span[] = [[at('10:00'), at('10:01:30')], ...since('10:06:30')];
  // Messages 1 and 7 fall into the two periods. Of the five between them, 2 to 5 are folded and 6
  // stays as the latest. The fold also ends the group of message 1.
  expect(shown(lines, {}, away)).toBe('| agent:1. fold:event:4 agent:6 +agent:7.');
});

test('a pending message joins the person’s last group, which then no longer counts as delivered', () => {
  const lines: Line[] = [
    ['1', 'u-me', '10:00'],
    ['2', 'u-me', '10:01'],
  ];
  expect(shown(lines)).toBe('| mine:1 +mine:2.✓');
  const today = { pendingAt: '2026-03-02T10:03' };
  // Message 2 loses both its `.` and its `✓`, since the pending row now ends the group.
  expect(shown(lines, today)).toBe('| mine:1 +mine:2');
  // With an agent's message at the end, the pending one has no own group to join, so message 2
  // keeps its marks.
  expect(shown([...lines, ['3', 'a-1', '10:02']], today)).toBe('| mine:1 +mine:2.✓ agent:3.');
  // A pending message that is the first of its day already has the day's line above it.
  expect(shown(lines, { pendingAt: '2026-03-03T00:00' })).toBe('| mine:1 +mine:2. |');
  // Even an empty list gets the day line for a pending message.
  expect(shown([], today)).toBe('|');
});

test('two agents in a conversation have different sides', () => {
  const lines: Line[] = [
    ['1', 'a-1', '10:00'],
    ['2', 'a-2', '10:01'],
  ];
  // The agent named by `rightAgent` gets `pairR`, and any other agent `pairL`.
  expect(shown(lines, { rightAgent: 'a-1' })).toBe('| pairR:1. pairL:2.');
});
