/*
 * Checks how the meta of a system message decides the way it is shown, and that the same meta from
 * an agent has no effect unless it marks the message as deleted.
 */
import { expect, test } from 'vitest';
import type { Message } from '@/lib/records/messages';
import { type MessageKind, messageKind } from './message-kind';

const message = (type: string, meta: unknown = null) =>
  ({
    id: 'm',
    author: { type, id: type === 'system' ? null : 'x' },
    content: '',
    meta,
  }) as Message;

// `toString` is a case because a plain lookup in the table of kinds would find the inherited
// method.
test.each<[Record<string, unknown>, MessageKind]>([
  [{ kind: 'member_added' }, 'membership'],
  [{ kind: 'context_overflow' }, 'context'],
  [{ kind: 'run_interrupted', run_id: 'r' }, 'run_interrupted'],
  [{ kind: 'run_interrupted', run_id: 'r', resolved: true }, 'hidden'],
  [{ kind: 'os_approval', tool: 't', agent_id: 'a' }, 'os_approval'],
  [{ kind: 'os_approval', agent_id: 'a' }, 'normal'],
  [{ kind: 'topic_closed', agent_id: 7 }, 'normal'],
  [{ kind: 'toString' }, 'normal'],
  [{ kind: 'member_added', deleted: true }, 'deleted'],
  [{ error: true, schedule: true }, 'error'],
  [{ schedule: true }, 'schedule'],
  [{ kind: '', reminder: true }, 'reminder'],
  [{ kind: 'other', schedule: true }, 'normal'],
  [{ schedule: 'yes' }, 'normal'],
])('a system message with %j is shown as %s', (meta, kind) => {
  expect(messageKind(message('system', meta))).toBe(kind);
  // Deleted messages are left out here, as `messageKind` checks for deletion before it looks at
  // the author.
  if (kind !== 'deleted') expect(messageKind(message('agent', meta))).toBe('normal');
});
