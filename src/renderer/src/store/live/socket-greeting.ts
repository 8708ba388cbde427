import type { LiveEvent } from '@/lib/api/live-socket';
import { visibilityInput, visibleConversation } from '@/store/place/visibility';
import { getState } from '../state';

let lastPresence: string | null = null;

/** Returns the presence that was last reported, as JSON, so that an unchanged one isn't reported again. */
export const lastPresenceSent = () => lastPresence;

/** Returns the event that tells the service what the person is viewing, for which it then sends no notifications. */
export function presenceMessage(): LiveEvent {
  const data = visibleConversation(visibilityInput(getState()));
  lastPresence = JSON.stringify(data);
  return { type: 'presence', data };
}

export const socketGreeting = (first: boolean): LiveEvent[] =>
  first ? [{ type: 'notify.subscribe' }, presenceMessage()] : [presenceMessage()];
