import type { LiveEvent } from '@/lib/api/live-socket';
import { visibilityInput, visibleConversation } from '@/store/place/visibility';
import { getState } from '../state';

let lastPresence: string | null = null;

/** What was told last, as JSON text, so that an unchanged view isn't told again. */
export const lastPresenceSent = () => lastPresence;

/** Tells the service what the person is looking at; it holds back notifications for it. */
export function presenceMessage(): LiveEvent {
  const data = visibleConversation(visibilityInput(getState()));
  lastPresence = JSON.stringify(data);
  return { type: 'presence', data };
}

export const socketGreeting = (first: boolean): LiveEvent[] =>
  first ? [{ type: 'notify.subscribe' }, presenceMessage()] : [presenceMessage()];
