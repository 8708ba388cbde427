import { type Fields, isRecord, isText } from 'bolm-ui/fields';
import { scheduleMessageKind } from '@/agents/labels/schedule-notes';
import type { Message, MessageMeta, OrgRole } from '@/store/records';

/** Who looks at a message list. Decides what may be deleted. */
export interface ViewerContext {
  userId: string | null;
  /** Null is the personal context. */
  orgId: string | null;
  /** The person's role in that organisation. */
  role: OrgRole | null;
  ownsAgent: (agentId: string) => boolean;
}

export interface DeletedAttachment {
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

/** The page showed the answer before the service confirmed it. */
export function hasOptimisticAnswer(meta: Meta): boolean {
  const answer = isRecord(meta?.question) ? meta.question.answer : null;
  return answer != null && !(isRecord(answer) && isText(answer.message_id));
}

/** Holds for the message's attachments too. */
export function canDeleteMessage(message: Message, viewer: ViewerContext): boolean {
  if (!viewer.userId || isDeletedMessage(message)) return false;
  if (viewer.orgId !== null && (viewer.role === 'owner' || viewer.role === 'admin')) return true;
  const { type, id } = message.author;
  if (type === 'user') return id === viewer.userId;
  if (type === 'agent') return id !== null && viewer.ownsAgent(id);
  return type === 'system' && viewer.orgId === null;
}

export type MessageKind =
  | 'deleted'
  | 'membership'
  | 'context'
  | 'run_interrupted'
  /** An interrupted run that went on: nothing is shown. */
  | 'hidden'
  | 'os_approval'
  | 'topic'
  | 'instructions'
  | 'schedule_created'
  | 'not_woken'
  | 'reminder_set'
  | 'error'
  | 'schedule'
  | 'reminder'
  | 'normal';

/** The service's kinds of system messages: how each is shown, and the texts that it can't be shown without. */
const SYSTEM_KINDS: Record<string, [kind: MessageKind, needs?: string[]]> = {
  not_member: ['membership'],
  member_added: ['membership'],
  member_removed: ['membership'],
  context_reset: ['context'],
  context_compacted: ['context'],
  context_overflow: ['context'],
  run_interrupted: ['run_interrupted', ['run_id']],
  os_approval: ['os_approval', ['tool', 'agent_id']],
  topic_started: ['topic', ['agent_id']],
  topic_closed: ['topic', ['agent_id']],
  instructions_changed: ['instructions', ['version_id', 'agent_id']],
  instructions_proposed: ['instructions', ['version_id', 'agent_id']],
  schedule_created: ['schedule_created', ['trigger_id', 'agent_id']],
  not_woken: ['not_woken'],
  reminder_set: ['reminder_set'],
};

/** Which form a message takes. One whose fields don't fit its kind is shown like any other. */
export function messageKind(message: Message): MessageKind {
  if (isDeletedMessage(message)) return 'deleted';
  const { author, meta } = message;
  if (author.type !== 'system' || !isRecord(meta)) return 'normal';
  const special = isText(meta.kind) && Object.hasOwn(SYSTEM_KINDS, meta.kind) && SYSTEM_KINDS[meta.kind];
  if (special) {
    const [kind, needs = []] = special;
    if (needs.every((field) => isText(meta[field]))) {
      return kind === 'run_interrupted' && meta.resolved ? 'hidden' : kind;
    }
  }
  if (meta.error) return 'error';
  return scheduleMessageKind(author.type, meta) ?? 'normal';
}
