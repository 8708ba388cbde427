import type { BolmBridge, BolmConfig } from '@shared/bolm-bridge';
import { keepCopiesClean } from 'bolm-ui/clipboard/clean-copies';
import { ApiClient } from '@/lib/api/api-client';
import { afterTypingPause, watchWriting } from '@/lib/writing';
import { forgetPreviewShots } from '@/previews/shots';
import { sweepTyping } from '@/store/agents/typing';
import { refreshBadge } from '@/store/inbox/badge';
import { refreshContextUnread } from '@/store/inbox/context-unread';
import { endSession, startSession } from '@/store/session/session';
import { leaveCall } from '@/voice/call-target';
import { answerCloseRequests } from './answer-close-requests';
import { followDeepLink } from './deep-links';
import { followOpenRequest } from './open-requests';
import { showPlaceNotices } from './place-notices';
import { reloadPicturesOnReconnect } from './reload-pictures';

export { onWindowFocus } from '@/store/live/window-focus';
export { loadWorkspace } from '@/store/session/workspace';

const TYPING_SWEEP_MS = 1000;
const CONTEXT_UNREAD_MS = 60_000;

/** Starts the tasks that run until the page closes, with or without a session. */
export function startPageTasks(bridge: BolmBridge | undefined): void {
  reloadPicturesOnReconnect();
  keepCopiesClean();
  watchWriting();
  showPlaceNotices();
  setInterval(sweepTyping, TYPING_SWEEP_MS);
  setInterval(() => {
    void refreshContextUnread();
    void refreshBadge();
  }, CONTEXT_UNREAD_MS);
  // The bridge has kept the links that arrived before these subscriptions.
  bridge?.onOpenChannel((channelId, orgId, place) => followOpenRequest({ channelId, orgId, ...place }));
  const links: string[] = [];
  bridge?.onDeepLink((link) => {
    links.push(link);
    // Web pages can open links while the person is typing. The waits may end in any order, so each takes the oldest.
    afterTypingPause(() => followDeepLink(links.shift()!));
  });
  if (bridge) answerCloseRequests(bridge);
}

export const enterSession = (
  { apiBase, wsBase }: BolmConfig,
  token: string,
  bridge: BolmBridge | undefined,
) => startSession(new ApiClient(apiBase, wsBase, token), bridge);

/** Ends the session. A call ends first, so that what the person has just said is still sent in their name. */
export async function leaveSession(): Promise<void> {
  await leaveCall();
  endSession();
  forgetPreviewShots();
}

// These imports must stay in this module. The bundler would otherwise split the code that it shares with the views into
// a dozen small files.
export const importLayout = () => import('./workspace-layout');
export const importEmailGate = () => import('@/account/email-verification-gate');
