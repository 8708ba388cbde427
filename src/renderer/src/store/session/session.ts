import type { BolmBridge } from '@shared/bolm-bridge';
import type { ApiClient } from '@/lib/api/api-client';
import { dropEarlyResponses } from '@/lib/api/early-responses';
import { onOrgForbidden } from '@/lib/api/org-forbidden';
import { onPageEvent } from '@/lib/page-events';
import { requestAgentStop } from '@/store/agents/agents';
import { forgetOverlayAgents, syncOverlayAgents } from '@/store/agents/overlay-agents';
import { saveCurrentView } from '@/store/conversations/last-view';
import { messageChanges } from '@/store/conversations/messages';
import { disconnect } from '@/store/live/connection';
import { syncPresence } from '@/store/live/presence';
import { keepLastPerson } from '@/store/place/saved-views';
import { keepUnsent } from '@/store/sending/unsent';
import {
  counters,
  getApi,
  getBridge,
  getState,
  INITIAL_APP_STATE,
  setApi,
  setBridge,
  setState,
  subscribeStore,
} from '../state';
import { endDeferred, flushDeferred } from './deferred';
import { checkEmailGate, recheckEmailVerified } from './email-gate';
import { subscribeEmailVerify } from './email-status';
import { checkRefusedSession } from './session-end';
import { followSetup } from './setup-follow-ups';
import { askIdentity, loadWorkspace, resetToPersonalContext, resetWorkspaceLoading } from './workspace';

/** The functions that end the subscriptions of the current session. */
let endings: (() => void)[] = [];

/** Handles the capsule's Stop button. If the page doesn't respond, the application process asks the service itself. */
function answerStopRequests(bridge: BolmBridge | undefined): () => void {
  const overlay = bridge?.overlay;
  if (!overlay) return () => {};
  return overlay.onStop(async ({ id, agentId }) => {
    try {
      await requestAgentStop(agentId);
      overlay.stopResult({ id, ok: true });
    } catch (error) {
      overlay.stopResult({ id, ok: false, error: error instanceof Error ? error.message : String(error) });
    }
  });
}

export async function startSession(client: ApiClient, bridge: BolmBridge | undefined) {
  setBridge(bridge);
  setApi(client);
  setState({ ...INITIAL_APP_STATE, focused: getState().focused });
  resetWorkspaceLoading();
  endings = [
    subscribeStore(syncPresence),
    subscribeStore(syncOverlayAgents),
    subscribeStore(saveCurrentView),
    subscribeStore(flushDeferred),
    keepUnsent(),
    answerStopRequests(bridge),
    messageChanges.subscribe(followSetup),
    subscribeEmailVerify(() => void recheckEmailVerified()),
    onOrgForbidden(() => void resetToPersonalContext()),
    onPageEvent('bolm-unauthorised', () => void checkRefusedSession()),
  ];
  const generation = counters.loadGeneration;
  const identity = askIdentity(client);
  // The session may have ended, or been blocked because of its e-mail address, during the request.
  if ((await checkEmailGate()) || generation !== counters.loadGeneration) return dropEarlyResponses();
  setState({ phase: 'ready' });
  await loadWorkspace(identity);
}

export function endSession(): void {
  for (const end of endings) end();
  endings = [];
  endDeferred();
  forgetOverlayAgents();
  disconnect();
  dropEarlyResponses();
  keepLastPerson(null);
  counters.loadGeneration++;
}

/** Loads the workspace after the e-mail address was verified. */
export async function resumeAfterVerification(): Promise<void> {
  if (getState().phase !== 'unverified' || !getApi()) return;
  setState({ phase: 'ready', loading: true });
  // Reconnects the link through which agents use this computer. The workspace doesn't wait for this.
  void getBridge()
    ?.device?.resume()
    .catch(() => {});
  await loadWorkspace();
}
