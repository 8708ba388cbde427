import type { Message } from '@/lib/records/messages';
import { isOwnMessage } from '../message-facts';

const KEPT = 1000;

/** When each message arrived over the live socket; null once its row has had its accent. */
const arrivals = new Map<string, number | null>();

/** False when the message has arrived before. */
export function noteArrival(messageId: string): boolean {
  if (arrivals.has(messageId)) return false;
  const [oldest] = arrivals.keys();
  if (oldest !== undefined && arrivals.size >= KEPT) arrivals.delete(oldest);
  arrivals.set(messageId, Date.now());
  return true;
}

/** Whether a message came over the live socket rather than with its list. */
export const hasArrived = (messageId: string): boolean => arrivals.has(messageId);

/** True once for a message that arrived live since the moment `since`, and no more than `windowMs` ago. */
export function claimFreshMessage(message: Message, since: number, windowMs: number): boolean {
  const at = arrivals.get(message.id);
  if (at == null || at < since || Date.now() - at > windowMs || isOwnMessage(message)) return false;
  arrivals.set(message.id, null);
  return true;
}
