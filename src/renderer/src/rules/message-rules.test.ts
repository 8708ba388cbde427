import { expect, test } from 'vitest';
import type { Message } from '@/lib/records/messages';
import {
  canDeleteMessage,
  deletedAttachments,
  hasOptimisticAnswer,
  type ViewerContext,
  withQuestionAnswer,
} from './message-rules';

const message = (type: string, meta: unknown = null, fields: Partial<Message> = {}) =>
  ({
    id: 'm',
    author: { type, id: type === 'system' ? null : 'x' },
    content: '',
    meta,
    ...fields,
  }) as Message;

const member: ViewerContext = { userId: 'x', orgId: 'o', role: 'member', ownsAgent: () => false };

test.each<[string, Partial<ViewerContext>, boolean]>([
  ['user', {}, true],
  ['user', { userId: 'y' }, false],
  ['user', { userId: 'y', role: 'admin' }, true],
  ['user', { userId: 'y', role: 'admin', orgId: null }, false],
  ['user', { userId: null, role: 'owner' }, false],
  ['agent', {}, false],
  ['agent', { ownsAgent: () => true }, true],
  ['system', {}, false],
  ['system', { orgId: null }, true],
])('a message whose author is of type %s may be deleted by the viewer %j: %s', (type, viewer, allowed) => {
  expect(canDeleteMessage(message(type), { ...member, ...viewer })).toBe(allowed);
  expect(canDeleteMessage(message(type, { deleted: true }), { ...member, ...viewer })).toBe(false);
});

test('placeholders of deleted attachments keep their order, and invalid ones are left out', () => {
  const deleted_attachments = [{ id: 'b', position: 1 }, null, { kind: 'image' }, { id: 'a', kind: 'image' }];
  expect(deletedAttachments(message('user', { deleted_attachments }))).toEqual([
    { id: 'a', kind: 'image', position: 0 },
    { id: 'b', kind: 'file', position: 1 },
  ]);
  expect(deletedAttachments(message('user', { deleted_attachments: 'a' }))).toEqual([]);
});

test('an answer is optimistic until the service links it to a message', () => {
  const asked = { question: { id: 'q', answer: null } };
  const answered = withQuestionAnswer(asked, { option_ids: ['1'] });
  expect(
    [asked, answered, withQuestionAnswer(answered, { message_id: 'm' })].map(hasOptimisticAnswer),
  ).toEqual([false, true, false]);
  const broken = { question: ['q'] };
  expect(withQuestionAnswer(broken, {})).toBe(broken);
});
