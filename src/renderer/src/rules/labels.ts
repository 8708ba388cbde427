import type { Message } from '@/lib/records/messages';
import { isDeletedMessage } from './message-rules';

const TOPIC_LENGTH = 28;

/** Updates the labels picked as a filter after some were renamed, merged or (if `target` is null) deleted. */
export function replacePickedLabels(picked: string[], from: string[], target: string | null): string[] {
  const gone = new Set(from.map((label) => label.toLowerCase()));
  const left = picked.filter((label) => !gone.has(label.toLowerCase()));
  const held = left.some((label) => label.toLowerCase() === target?.toLowerCase());
  return target && left.length < picked.length && !held ? [...left, target] : left;
}

/** Returns the label that an agent gave the message. */
export function topicLabel(message: Message | null | undefined): string | null {
  const label: unknown = message?.meta?.topic_label;
  if (typeof label !== 'string' || isDeletedMessage(message)) return null;
  return label.replace(/\s+/g, ' ').trim().slice(0, TOPIC_LENGTH) || null;
}
