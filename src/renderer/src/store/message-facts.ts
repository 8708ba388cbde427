/*
 * Answers yes-or-no questions about a message from its author, id and meta, without changing any
 * state.
 */
import { isRecord, isText } from 'bolm-ui/fields';
import type { AuthorType, Message } from '@/lib/records/messages';
import { isDeletedMessage } from '@/rules/message-rules';
import { getState } from './state';

export function isOwnMessage(message: Message): boolean {
  // Undefined without a profile. The check below then keeps an author without an id from matching.
  const me = getState().profile?.user.id;
  return message.author.type === 'user' && me !== undefined && message.author.id === me;
}

const QUIET_KINDS = new Set<unknown>([
  'not_member',
  'member_added',
  'member_removed',
  'context_reset',
  'context_compacted',
  'context_overflow',
  'topic_started',
  'topic_closed',
]);

/** Returns whether this is one of the system messages that never count as unread. */
export const isQuietSystemMessage = (author: AuthorType, meta: Message['meta']): boolean =>
  author === 'system' && QUIET_KINDS.has(meta?.kind);

/**
 * Deleted messages, system messages, the person's own and those with a `local-` id can't be
 * marked.
 */
export function canMarkUnread(message: Message, myUserId: string | null | undefined): boolean {
  const { type, id } = message.author;
  if (isDeletedMessage(message) || type === 'system' || (type === 'user' && id === myUserId)) return false;
  return !message.id.startsWith('local-');
}

/**
 * `meta` is checked field by field, because callers cast it to a setup action afterwards.
 */
export const isSetupActionMessage = (author: AuthorType, meta: Message['meta']): boolean =>
  author === 'agent' &&
  isRecord(meta) &&
  meta.kind === 'setup_action' &&
  isText(meta.type) &&
  isText(meta.state);
