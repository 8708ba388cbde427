import type { Message } from '@/lib/records/messages';
import { isOwnMessage } from '../message-facts';

const KEPT = 1000;

/** Message id → its arrival over the live socket. */
const arrivals = new Map<string, { at: number; highlighted: boolean }>();

/** Notes that a message arrived over the live socket. Returns false if it had arrived before. */
export function noteArrival(messageId: string): boolean {
  if (arrivals.has(messageId)) return false;
  const [oldest] = arrivals.keys();
  if (oldest !== undefined && arrivals.size >= KEPT) arrivals.delete(oldest);
  arrivals.set(messageId, { at: Date.now(), highlighted: false });
  return true;
}

/** Returns whether a message arrived over the live socket since then, and not only with a loaded list. */
export const hasArrivedSince = (messageId: string, since: number): boolean =>
  (arrivals.get(messageId)?.at ?? 0) >= since;

/** Returns true once for each message of others that arrived live after `since` and at most `windowMs` ago. */
export function claimFreshMessage(message: Message, since: number, windowMs: number): boolean {
  const arrival = arrivals.get(message.id);
  if (!arrival || arrival.highlighted || arrival.at < since) return false;
  if (Date.now() - arrival.at > windowMs || isOwnMessage(message)) return false;
  arrival.highlighted = true;
  return true;
}
