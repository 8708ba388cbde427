/*
 * Finds agent answers whose trigger header would only repeat what already stands above them. A
 * single pass in message order keeps the latest note for each agent and the runs already seen, so
 * a note has to come before its answers in the list. System messages set or remove notes, and an
 * agent's answer is compared with that agent's note by reminder id, kind and title.
 */
import { textOf } from 'bolm-ui/fields';
import type { AuthorType, Message, MessageMeta } from '@/lib/records/messages';
import { SCHEDULE_PREFIXES, type ScheduleKind, stripSchedulePrefix } from './schedule-prefix';
import { hasTriggerMeta, readTrigger, type Trigger } from './trigger';

const GENERIC_TRIGGER_WORDS = ['zeitplan', 'schedule', 'erinnerung', 'reminder'];

/** Returns whether a system message is the note about a schedule or about a reminder, or null if it is neither. */
export function scheduleMessageKind(
  author: AuthorType,
  meta: MessageMeta | null | undefined,
): ScheduleKind | null {
  // A system message with a text in `meta.kind` counts as neither, even if one of the flags below
  // is set.
  if (author !== 'system' || !meta || textOf(meta.kind)) return null;
  if (meta.schedule === true) return 'schedule';
  return meta.reminder === true ? 'reminder' : null;
}

interface PendingScheduleNote {
  kind: ScheduleKind;
  reminderId: string;
  text: string;
  /** The run that answered the note; empty until one has. */
  run: string;
}

const normal = (text: string) => text.replace(/\s+/g, ' ').trim().toLowerCase();

function echoTitleDiffers(kind: ScheduleKind, noteText: string, written: string): boolean {
  // The service cuts long titles and adds an ellipsis.
  let title = normal(written).replace(/…$/, '').trim();
  if (kind === 'reminder') {
    const prefix = SCHEDULE_PREFIXES.reminder.map(normal).find((start) => title.startsWith(start));
    title = title.slice(prefix?.length ?? 0).trim();
  }
  // An empty title or a bare generic word, such as "Zeitplan:", gives nothing to compare, so it
  // doesn't count as a difference.
  if (!title || GENERIC_TRIGGER_WORDS.includes(title.replace(/:$/, ''))) return false;
  const note = normal(noteText);
  // Compares only the start because the title may be cut: "Daily rep…" has become "daily rep" and
  // still matches the note "Daily report for Monday".
  return note !== '' && !note.startsWith(title);
}

function triggerEchoes(note: PendingScheduleNote, trigger: Trigger): boolean {
  if (trigger.source !== 'schedule' || trigger.module_name) return false;
  // A reminder id decides alone, so two reminders with the same title aren't confused.
  if (trigger.reminder_id) return note.kind === 'reminder' && note.reminderId === trigger.reminder_id;
  if (trigger.kind && trigger.kind !== note.kind) return false;
  return !echoTitleDiffers(note.kind, note.text, trigger.title ?? '');
}

const isDeleted = ({ deleted, meta }: Message) => deleted === true || meta?.deleted === true;

/** Returns the ids of answers whose header would repeat the note above them, or an earlier answer of the same run. */
export function hiddenScheduleEchoes(messages: readonly Message[]): Set<string> {
  const hidden = new Set<string>();
  const seenRuns = new Set<string>();
  const notes = new Map<string, PendingScheduleNote>();
  for (const message of messages) {
    const { author, meta } = message;
    const kind = scheduleMessageKind(author.type, meta);
    if (kind) {
      const agent = textOf(meta?.agent_id);
      if (!agent) continue;
      // A deleted note no longer stands above the answer, so the answer must keep its header.
      if (isDeleted(message)) notes.delete(agent);
      else {
        const text = stripSchedulePrefix(kind, message.content, meta);
        notes.set(agent, { kind, reminderId: textOf(meta?.reminder_id), text, run: '' });
      }
      continue;
    }
    if (author.type !== 'agent' || isDeleted(message) || !hasTriggerMeta(meta)) continue;
    const run = textOf(meta?.run_id);
    if (run && seenRuns.has(run)) {
      hidden.add(message.id);
      continue;
    }
    // An answer without an author id finds no note, because notes without an agent are skipped
    // above.
    const note = notes.get(author.id ?? '');
    const trigger = readTrigger(meta?.trigger);
    // The first matching run claims the note. An answer from a different run then keeps its
    // header, even if its title matches too.
    if (note && trigger && (!note.run || note.run === run) && triggerEchoes(note, trigger)) {
      hidden.add(message.id);
      note.run ||= run;
    }
    // Also reached by an answer that keeps its header, so that later answers of the same run are
    // hidden.
    if (run) seenRuns.add(run);
  }
  return hidden;
}
