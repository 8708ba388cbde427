import type { Message } from '@/lib/records/messages';
import { isOwnMessage } from '../message-facts';

const KEPT = 1000;

/** Message id → time of its arrival over the live socket, or null once its row has been highlighted. */
const arrivals = new Map<string, number | null>();

/** Notes that a message arrived over the live socket. Returns false if it had arrived before. */
export function noteArrival(messageId: string): boolean {
  if (arrivals.has(messageId)) return false;
  const [oldest] = arrivals.keys();
  if (oldest !== undefined && arrivals.size >= KEPT) arrivals.delete(oldest);
  arrivals.set(messageId, Date.now());
  return true;
}

/** Returns whether a message arrived over the live socket, and not only with a loaded list. */
export const hasArrived = (messageId: string): boolean => arrivals.has(messageId);

/** Returns true once for each message of others that arrived live after `since` and at most `windowMs` ago. */
export function claimFreshMessage(message: Message, since: number, windowMs: number): boolean {
  const at = arrivals.get(message.id);
  if (at == null || at < since || Date.now() - at > windowMs || isOwnMessage(message)) return false;
  arrivals.set(message.id, null);
  return true;
}
