/*
 * Checks the rules of a call that need no microphone, service or window: which run counts as a
 * reaction and when silence is reported, which messages are read aloud, and which lines the
 * transcript shows. Times are passed in as plain numbers, so no timers are needed. The last two
 * tests build their input from defaults, and each row names only what differs.
 */
import { expect, test } from 'vitest';
import type { Message } from '@/lib/records/messages';
import type { CallTarget } from '../call-target';
import { isCallAgentMessage } from './call-place';
import { callTranscriptLines, type TranscriptState } from './transcript-lines';
import { TurnTracker } from './turn-tracker';

test('an agent’s first run after the person spoke is its reaction, and a long silence is reported', () => {
  const turns = new TurnTracker(1000);
  // Nothing has been posted yet, so there is nothing to react to.
  expect(turns.runStarted('early', 'a', 0)).toBe(false);
  turns.posted(10_000);
  // The last number tells how old a run is. At 8,000 it lies 2,000 before the post and doesn't
  // count, but at 9,000, only 1,000 before it, it does.
  expect(turns.runStarted('old', 'a', 10_100, 8_000)).toBe(false);
  expect(turns.runStarted('r1', 'a', 10_100, 9_000)).toBe(true);
  // A second run of the same agent isn't a reaction of its own. With `true` at the end it takes
  // the place of `r1`, which then belongs to nobody.
  expect(turns.runStarted('r2', 'a', 10_200)).toBe(false);
  expect(turns.runStarted('r2', 'a', 10_200, 10_200, true)).toBe(true);
  expect([turns.owns('r1'), turns.owns('r2')]).toEqual([null, 'a']);
  turns.runStarted('r3', 'b', 10_900);
  // The limit of 1,000 runs from 10,100, when `r1` was reported, so `a` is due at 11,100 and not a
  // moment earlier. That `r2` took over at 10,200 doesn't extend it, and `b`, which began at
  // 10,900, still has time.
  expect([turns.due(11_050), turns.due(11_099), turns.due(11_100)]).toEqual([[], [], ['a']]);
  // `a` was already reported as silent, so its words no longer settle anything. The first words of
  // `b` do, its second ones don't, and then nobody is waited for.
  expect([turns.spoke('a'), turns.spoke('b'), turns.spoke('b'), turns.pending()]).toEqual([
    false,
    true,
    false,
    false,
  ]);
});

/**
 * By default an answer that `dm` accepts: by agent `a`, in channel `c`, outside any thread.
 */
const reply = (more: Partial<Message>): Message => ({
  id: 'm',
  channel_id: 'c',
  author: { type: 'agent', id: 'a' },
  content: 'Ja.',
  created_at: '',
  ...more,
});
const dm: CallTarget = { kind: 'dm', channelId: 'c', agentId: 'a' };
const thread: CallTarget = { kind: 'thread', channelId: 'c', rootId: 'r' };

test.each<[string, CallTarget, Partial<Message>, boolean]>([
  ['an answer', dm, {}, true],
  ["an answer in a thread below the person's message", dm, { thread_root_id: 'mine' }, true],
  ['an answer in another thread', dm, { thread_root_id: 'other' }, false],
  ['an answer by another agent', dm, { author: { type: 'agent', id: 'b' } }, false],
  [
    'an answer by any agent of the channel',
    { kind: 'meeting', channelId: 'c' },
    { author: { type: 'agent', id: 'b' } },
    true,
  ],
  ['a progress note', dm, { meta: { progress: true } }, false],
  ['a deleted message', dm, { meta: { deleted: true } }, false],
  ['a message in another channel', dm, { channel_id: 'd' }, false],
  ["a message outside the call's thread", thread, {}, false],
  ["an answer in the call's thread", thread, { thread_root_id: 'r' }, true],
])('a message is read aloud only if it is an answer in the call: %s', (_, target, message, heard) => {
  // `mine` stands for a message that the person wrote in the call, so an answer in the thread
  // below it counts, while one below `other` doesn't.
  expect(isCallAgentMessage(reply(message), target, new Set(['mine']))).toBe(heard);
});

/**
 * By default nobody speaks and the agent's answer is the last entry, so a row shows whether that
 * answer moves up to `before`, stays in `now` or gives way to something else.
 */
const lines = (state: Partial<TranscriptState>) =>
  callTranscriptLines({
    phase: 'listening',
    muted: false,
    heard: '',
    said: '',
    speakerId: null,
    step: null,
    transcript: [
      { who: 'me', text: 'Wie weit?' },
      { who: 'agent', text: 'Fast fertig. Noch zwei Seiten.', agentId: 'a' },
    ],
    group: false,
    you: 'Du',
    nameOf: () => 'Ada',
    thinkingLine: 'Denkt nach …',
    mutedLine: 'Ada hört nichts.',
    ...state,
  });
const asked = { who: 'Du', text: 'Wie weit?' };
const answered = { who: 'Ada', text: 'Fast fertig. Noch zwei Seiten.' };

// The sentence being read is looked for in the last answer: "Fast fertig." is its beginning, so
// the rest follows as `later`. "Moment." isn't part of it and stands alone, with the speaker's
// name because it is a group. What the person says is trimmed, so " Und " becomes "Und".
test.each<[string, Partial<TranscriptState>, object]>([
  ['nobody speaks', {}, { before: asked, now: { text: answered.text } }],
  ['the call has failed', { phase: 'error' }, { before: answered, now: null }],
  [
    'the person speaks',
    { phase: 'hearing', heard: ' Und ' },
    { before: answered, now: { text: 'Und', caret: true } },
  ],
  [
    'a sentence is read aloud',
    { phase: 'speaking', said: 'Fast fertig.', speakerId: 'a' },
    { before: asked, now: { text: 'Fast fertig.', later: 'Noch zwei Seiten.' } },
  ],
  [
    'an agent says something that is not in a message yet',
    { phase: 'speaking', said: 'Moment.', speakerId: 'a', group: true },
    { before: asked, now: { who: 'Ada', text: 'Moment.' } },
  ],
  [
    'an agent is working',
    { phase: 'working', step: 'Sucht …' },
    { before: asked, now: { text: 'Sucht …', quiet: true } },
  ],
  [
    'the person is muted',
    { muted: true },
    { before: answered, now: { text: 'Ada hört nichts.', quiet: true } },
  ],
])('the window shows the right lines when %s', (_, state, shown) => {
  // `toEqual` ignores fields that are undefined, so a line may carry an empty `who` or `later`
  // without failing here.
  expect(lines(state)).toEqual(shown);
});
