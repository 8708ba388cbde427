import { type Fields, isRecord, isText } from 'bolm-ui/fields';
import type { Message, MessageMeta } from '@/lib/records/messages';
import type { OrgRole } from '@/lib/records/people';

/** The person who is viewing a message list, with the data that decides which messages they may delete. */
export interface ViewerContext {
  userId: string | null;
  /** Null is the personal context. */
  orgId: string | null;
  /** The person's role in the organisation `orgId`. */
  role: OrgRole | null;
  ownsAgent: (agentId: string) => boolean;
}

interface DeletedAttachment {
  id: string;
  kind: 'image' | 'file';
  position: number;
}

export const isDeletedMessage = (message: Message | null | undefined): boolean =>
  message?.deleted === true || message?.meta?.deleted === true;

export function deletedAttachments(message: Message): DeletedAttachment[] {
  const entries = message.meta?.deleted_attachments;
  if (!Array.isArray(entries)) return [];
  return entries
    .flatMap((entry: unknown): DeletedAttachment[] =>
      isRecord(entry) && isText(entry.id)
        ? [
            {
              id: entry.id,
              kind: entry.kind === 'image' ? 'image' : 'file',
              position: typeof entry.position === 'number' ? entry.position : 0,
            },
          ]
        : [],
    )
    .sort((a, b) => a.position - b.position);
}

type Meta = MessageMeta | null | undefined;

export function withQuestionAnswer(meta: Meta, answer: Fields | null | undefined): Meta {
  const question = meta?.question;
  return isRecord(question) ? { ...meta, question: { ...question, answer: answer ?? null } } : meta;
}

/** Returns whether the page shows an answer that the service hasn't confirmed yet. */
export function hasOptimisticAnswer(meta: Meta): boolean {
  const answer = isRecord(meta?.question) ? meta.question.answer : null;
  return answer != null && !(isRecord(answer) && isText(answer.message_id));
}

/** Returns whether the viewer may delete a message. The same applies to its attachments. */
export function canDeleteMessage(message: Message, viewer: ViewerContext): boolean {
  if (!viewer.userId || isDeletedMessage(message)) return false;
  if (viewer.orgId !== null && (viewer.role === 'owner' || viewer.role === 'admin')) return true;
  const { type, id } = message.author;
  if (type === 'user') return id === viewer.userId;
  if (type === 'agent') return id !== null && viewer.ownsAgent(id);
  return type === 'system' && viewer.orgId === null;
}
