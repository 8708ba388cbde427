import { Listeners } from 'bolm-ui/listeners';
import { useSyncExternalStore } from 'react';
import { getBridge } from '@/store/state';

/** The place of a call: a direct message with one agent, a channel with all of its agents, or a thread. */
export type CallTarget =
  | { kind: 'dm'; channelId: string; agentId: string }
  | { kind: 'meeting'; channelId: string }
  | { kind: 'thread'; channelId: string; rootId: string };

/** Two targets are the same call exactly when their keys are equal. */
export const callKey = (target: CallTarget): string =>
  target.kind === 'thread' ? `t:${target.rootId}` : `${target.kind}:${target.channelId}`;

/** Whether the call takes place there: in a channel itself, or in a thread of it. */
export const isCallTarget = (
  target: CallTarget | null,
  channelId: string | undefined,
  threadRootId: string | null,
): boolean =>
  target !== null &&
  target.channelId === channelId &&
  (target.kind === 'thread' ? target.rootId === threadRootId : threadRootId === null);

/** A line that hangs keeps nobody from signing out. */
const LAST_WORDS_MS = 5000;

let current: CallTarget | null = null;
const listeners = new Listeners('call target');

/** The one running call. */
export const getCallTarget = (): CallTarget | null => current;

function setCallTarget(target: CallTarget | null): void {
  if (target === current) return;
  current = target;
  listeners.tell();
}

export const useCallTarget = (): CallTarget | null =>
  useSyncExternalStore(listeners.subscribe, getCallTarget);

/** What the page can do with the call's window, while there is one. */
interface CallController {
  hangUp: () => void;
  show: () => void;
}

let controller: CallController | null = null;

export const setCallController = (value: CallController | null): void => {
  controller = value;
};
export const hangUpCall = (): void => controller?.hangUp();

/** Takes the place of a call that runs elsewhere; one that runs right there comes forward. */
export function openVoiceCall(target: CallTarget): void {
  if (current && callKey(current) === callKey(target)) controller?.show();
  else setCallTarget(target);
}

export const closeVoiceCall = (): void => setCallTarget(null);

/** Messages that were read aloud in a call: a screen reader would say them once more. */
export const saidInCalls = new Set<string>();

/** Calls, each until the agents have all that the person said in it, with what hurries it. */
const calls = new Map<Promise<void>, () => void>();

/** Who quits or locks the screen can't wait for their last words any longer. Gives what tells that the agents have them. */
export function followCall(hurry: () => void): () => void {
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

/** Hangs up. Settles when the person's last words have gone out in their own name. */
export async function leaveCall(): Promise<void> {
  closeVoiceCall();
  if (calls.size === 0) return;
  for (const hurry of calls.values()) hurry();
  await Promise.race([Promise.all(calls.keys()), new Promise((late) => setTimeout(late, LAST_WORDS_MS))]);
}

const focusRequests = new Listeners<[channelId: string, threadRootId: string | null]>('composer focus');

/** Asks the composer of that place to take the focus. */
export const requestComposerFocus = (channelId: string, threadRootId: string | null): void =>
  focusRequests.tell(channelId, threadRootId);
export const onComposerFocusRequest = focusRequests.subscribe;
