import { isRecord, isText } from 'bolm-ui/fields';
import type { Message } from '@/lib/records/messages';
import { isDeletedMessage } from '@/rules/message-rules';
import { scheduleMessageKind } from '@/triggers/schedule-notes';

export type MessageKind =
  | 'deleted'
  | 'membership'
  | 'context'
  | 'run_interrupted'
  /** An interrupted run that has since been resolved: nothing is shown. */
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

/** The service's kinds of system messages: how each is shown, and the fields that it needs for that. */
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

/** Returns how to show a message. If it lacks the fields of its kind, it is shown as a normal message. */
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
