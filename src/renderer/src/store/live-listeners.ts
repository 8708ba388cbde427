import type { Message, RunStep } from './records';

type Listener<Args extends unknown[]> = (...args: Args) => void;

/** Views that follow single events by themselves. One that fails keeps nothing from the others. */
class Listeners<Args extends unknown[]> {
  private readonly listeners = new Set<Listener<Args>>();

  subscribe = (listener: Listener<Args>): (() => void) => {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  };

  tell(...args: Args): void {
    for (const listener of this.listeners) {
      try {
        listener(...args);
      } catch (error) {
        console.error('[bolm] live listener', error);
      }
    }
  }
}

export const newMessages = new Listeners<[message: Message]>();
export const agentSteps = new Listeners<[step: RunStep]>();
export const callsEnded = new Listeners<[callId: string, reason: string | undefined]>();

export const subscribeNewMessages = newMessages.subscribe;
export const subscribeAgentSteps = agentSteps.subscribe;
export const subscribeCallEnded = callsEnded.subscribe;
