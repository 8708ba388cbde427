import { Listeners } from 'bolm-ui/listeners';
import { useSyncExternalStore } from 'react';
import { getBridge } from '@/store/state';

/** Where a call takes place: in a direct message with one agent, in a channel with all its agents, or in a thread. */
export type CallTarget =
  | { kind: 'dm'; channelId: string; agentId: string }
  | { kind: 'meeting'; channelId: string }
  | { kind: 'thread'; channelId: string; rootId: string };

/** Returns a key that is equal for two targets if they are the same call. */
export const callKey = (target: CallTarget): string =>
  target.kind === 'thread' ? `t:${target.rootId}` : `${target.kind}:${target.channelId}`;

/** Returns whether the call takes place in this thread or, if `threadRootId` is null, in the channel itself. */
export const isCallTarget = (
  target: CallTarget | null,
  channelId: string | undefined,
  threadRootId: string | null,
): boolean =>
  target !== null &&
  target.channelId === channelId &&
  (target.kind === 'thread' ? target.rootId === threadRootId : threadRootId === null);

/** How long signing out may wait until the person's last words in a call are sent. */
const LAST_WORDS_MS = 5000;

let current: CallTarget | null = null;
const listeners = new Listeners('call target');

/** Returns where the running call takes place. There is at most one call. */
export const getCallTarget = (): CallTarget | null => current;

function setCallTarget(target: CallTarget | null): void {
  if (target === current) return;
  current = target;
  listeners.notify();
}

export const useCallTarget = (): CallTarget | null =>
  useSyncExternalStore(listeners.subscribe, getCallTarget);

/** Lets other views control the running call. */
interface CallController {
  hangUp: () => void;
  show: () => void;
}

let controller: CallController | null = null;

export const setCallController = (value: CallController | null): void => {
  controller = value;
};
export const hangUpCall = (): void => controller?.hangUp();

/** Starts a call, which replaces one that runs elsewhere. If it is already running, its window comes to the front. */
export function openVoiceCall(target: CallTarget): void {
  if (current && callKey(current) === callKey(target)) controller?.show();
  else setCallTarget(target);
}

export const closeVoiceCall = (): void => setCallTarget(null);

/** Ids of messages that were read aloud in a call. Screen readers must not read them again. */
export const messagesReadAloud = new Set<string>();

/** For each call, a promise that resolves once all the person's words are sent, and a function that hurries this up. */
const calls = new Map<Promise<void>, () => void>();

/**
 * Registers a new call. `hurry` is called if the remaining words must be sent soon, such as when the person quits or
 * locks the screen. The returned function reports that all of them are sent.
 */
export function trackUnsentWords(hurry: () => void): () => void {
  let over = () => {};
  const call = new Promise<void>((settle) => {
    over = settle;
  });
  calls.set(call, hurry);
  const forget = getBridge()?.voice.onEvent(({ type }) => type === 'interrupt' && hurry());
  void call.then(() => {
    calls.delete(call);
    forget?.();
  });
  return over;
}

/** Hangs up. Resolves once the person's last words are sent in their name, or after a few seconds. */
export async function leaveCall(): Promise<void> {
  closeVoiceCall();
  if (calls.size === 0) return;
  for (const hurry of calls.values()) hurry();
  await Promise.race([Promise.all(calls.keys()), new Promise((late) => setTimeout(late, LAST_WORDS_MS))]);
}
