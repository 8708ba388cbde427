import { Listeners } from 'bolm-ui/listeners';
import type { Message } from '@/lib/records/messages';
import type { RunStep } from '@/lib/records/runs';

// Views follow single events by themselves.
export const newMessages = new Listeners<[message: Message]>('live');
export const agentSteps = new Listeners<[step: RunStep]>('live');
export const callsEnded = new Listeners<[callId: string, reason: string | undefined]>('live');

/** What a message was, when this page held it, and what it is now. */
export const messageChanges = new Listeners<[previous: Message | undefined, message: Message]>('live');

export const subscribeNewMessages = newMessages.subscribe;
export const subscribeAgentSteps = agentSteps.subscribe;
export const subscribeCallEnded = callsEnded.subscribe;
