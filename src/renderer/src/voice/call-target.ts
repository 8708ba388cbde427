import { Listeners } from 'bolm-ui/listeners';
import { useSyncExternalStore } from 'react';

/** The place of a call: a direct message with one agent, a channel with all of its agents, or a thread. */
export type CallTarget =
  | { kind: 'dm'; channelId: string; agentId: string }
  | { kind: 'meeting'; channelId: string }
  | { kind: 'thread'; channelId: string; rootId: string };

/** Two targets are the same call exactly when their keys are equal. */
export const callKey = (target: CallTarget): string =>
  target.kind === 'thread' ? `t:${target.rootId}` : `${target.kind}:${target.channelId}`;

let current: CallTarget | null = null;
const listeners = new Listeners('call target');

/** The one running call. */
export const getCallTarget = (): CallTarget | null => current;

export function setCallTarget(target: CallTarget | null): void {
  if (target === current) return;
  current = target;
  listeners.tell();
}

export const useCallTarget = (): CallTarget | null =>
  useSyncExternalStore(listeners.subscribe, getCallTarget);
