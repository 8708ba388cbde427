import { expect, test } from 'vitest';
import type { Message } from '@/lib/records/messages';
import { questionsAnsweredInChat } from './answered-questions';

type Line = [author: 'a-1' | 'a-2' | 'me' | 'u-1', fields?: Partial<Message>];
const asks = { meta: { question: { id: 'q' } } };

/** Whether the first message's question counts as answered. */
test.each<[string, Line[], boolean]>([
  ['the next one to write', [['a-1', asks], ['a-1'], ['me']], true],
  ['who speaks to the agent', [['a-1', asks], ['a-2'], ['me', { mentions: ['a-1'] }]], true],
  ['nobody yet', [['a-1', asks], ['a-2']], false],
  ['someone who speaks to another', [['a-1', asks], ['me', { mentions: ['a-2'] }], ['me']], false],
  ['a colleague', [['a-1', asks], ['u-1'], ['u-1', { mentions: ['a-1'] }]], false],
  ['a person in a talk that went on', [['a-1', asks], ['a-2'], ['me']], false],
  [
    'a message that was deleted',
    [
      ['a-1', asks],
      ['me', { deleted: true }],
    ],
    false,
  ],
])('a question is answered in the chat by %s: %#', (_who, lines, answered) => {
  const messages = lines.map(([id, fields], i) => {
    const type = id.startsWith('a') ? 'agent' : 'user';
    return { id: String(i), author: { type, id }, content: '', created_at: '', ...fields } as Message;
  });
  expect([...questionsAnsweredInChat(messages, 'me')]).toEqual(answered ? ['0'] : []);
});
