import { expect, test } from 'vitest';
import type { Message } from '@/lib/records/messages';
import type { CallTarget } from '../call-target';
import { isCallAgentMessage } from './call-place';
import { callTranscriptLines, type TranscriptState } from './transcript-lines';
import { TurnTracker } from './turn-tracker';

test('each agent owes one word in a turn', () => {
  const turns = new TurnTracker(1000);
  expect(turns.runStarted('early', 'a', 0)).toBe(false);
  turns.posted(10_000);
  expect(turns.runStarted('old', 'a', 10_100, 8_000)).toBe(false);
  expect(turns.runStarted('r1', 'a', 10_100, 9_000)).toBe(true);
  expect(turns.runStarted('r2', 'a', 10_200)).toBe(false);
  expect(turns.runStarted('r2', 'a', 10_200, 10_200, true)).toBe(true);
  expect([turns.owns('r1'), turns.owns('r2')]).toEqual([null, 'a']);
  turns.runStarted('r3', 'b', 10_900);
  expect([turns.due(11_050), turns.due(11_099), turns.due(11_100)]).toEqual([[], [], ['a']]);
  expect([turns.spoke('a'), turns.spoke('b'), turns.spoke('b'), turns.pending()]).toEqual([
    false,
    true,
    false,
    false,
  ]);
});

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
  ['in a thread below what was said', dm, { thread_root_id: 'mine' }, true],
  ['in another thread', dm, { thread_root_id: 'other' }, false],
  ['of another agent', dm, { author: { type: 'agent', id: 'b' } }, false],
  [
    'of another agent of a channel',
    { kind: 'meeting', channelId: 'c' },
    { author: { type: 'agent', id: 'b' } },
    true,
  ],
  ['a note on the way', dm, { meta: { progress: true } }, false],
  ['a deleted one', dm, { meta: { deleted: true } }, false],
  ['elsewhere', dm, { channel_id: 'd' }, false],
  ['beside the thread', thread, {}, false],
  ['in the thread', thread, { thread_root_id: 'r' }, true],
])('%s is read aloud where it belongs to the call', (_, target, message, heard) => {
  expect(isCallAgentMessage(reply(message), target, new Set(['mine']))).toBe(heard);
});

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

test.each<[string, Partial<TranscriptState>, object]>([
  ['resting', {}, { before: asked, now: { text: answered.text } }],
  ['broken', { phase: 'error' }, { before: answered, now: null }],
  [
    'the person speaks',
    { phase: 'hearing', heard: ' Und ' },
    { before: answered, now: { text: 'Und', caret: true } },
  ],
  [
    'a sentence is read',
    { phase: 'speaking', said: 'Fast fertig.', speakerId: 'a' },
    { before: asked, now: { text: 'Fast fertig.', later: 'Noch zwei Seiten.' } },
  ],
  [
    'something is said ahead of the message',
    { phase: 'speaking', said: 'Moment.', speakerId: 'a', group: true },
    { before: asked, now: { who: 'Ada', text: 'Moment.' } },
  ],
  [
    'at work',
    { phase: 'working', step: 'Sucht …' },
    { before: asked, now: { text: 'Sucht …', quiet: true } },
  ],
  ['muted', { muted: true }, { before: answered, now: { text: 'Ada hört nichts.', quiet: true } }],
])('the window shows the last lines: %s', (_, state, shown) => {
  expect(lines(state)).toEqual(shown);
});
