/*
 * Checks which questions count as answered when a person writes in the chat instead of using the
 * card. Each case lists messages by author, oldest first, and only the first message asks
 * something. The result is always computed for the person `me`.
 */
import { expect, test } from 'vitest';
import type { Message } from '@/lib/records/messages';
import { questionsAnsweredInChat } from './answered-questions';

/**
 * The first letter of the id sets the author's type: `a-1` and `a-2` become agents, `me` and `u-1`
 * users.
 */
type Line = [author: 'a-1' | 'a-2' | 'me' | 'u-1', fields?: Partial<Message>];
/**
 * Has no `answer`, so the question counts as open.
 */
const asks = { meta: { question: { id: 'q' } } };

/** The last column tells whether the first message's question counts as answered. */
test.each<[string, Line[], boolean]>([
  ['the person’s next message answers an agent’s question', [['a-1', asks], ['a-1'], ['me']], true],
  [
    'a message that mentions the agent answers it',
    [['a-1', asks], ['a-2'], ['me', { mentions: ['a-1'] }]],
    true,
  ],
  ['a message from another agent doesn’t answer it', [['a-1', asks], ['a-2']], false],
  [
    'a message to another agent doesn’t answer it',
    [['a-1', asks], ['me', { mentions: ['a-2'] }], ['me']],
    false,
  ],
  [
    'a colleague’s message doesn’t answer it',
    [['a-1', asks], ['u-1'], ['u-1', { mentions: ['a-1'] }]],
    false,
  ],
  [
    'a message without a mention doesn’t answer it after others wrote',
    [['a-1', asks], ['a-2'], ['me']],
    false,
  ],
  [
    'a deleted message doesn’t answer it',
    [
      ['a-1', asks],
      ['me', { deleted: true }],
    ],
    false,
  ],
])('answering a question in the chat: %s', (_title, lines, answered) => {
  const messages = lines.map(([id, fields], i) => {
    const type = id.startsWith('a') ? 'agent' : 'user';
    return { id: String(i), author: { type, id }, content: '', created_at: '', ...fields } as Message;
  });
  // Ids are positions in the list, so `0` is the message with the question.
  expect([...questionsAnsweredInChat(messages, 'me')]).toEqual(answered ? ['0'] : []);
});
