import { isRecord, isText } from 'bolm-ui/fields';
import { toApiError } from '@/lib/api/api-error';
import { readSetupAction } from '@/lib/readers/setup';
import type { SetupAction, SetupFlow } from '@/lib/records/setup';
import type { TextKey } from '@/lib/texts/translate';
import { loadClaudeStatus, loadCodexStatus } from '@/store/agents/runtimes';
import {
  mergeSetupAction,
  type SetupActionHandlers,
  type SetupActionPatch,
  type SetupErrorResult,
  type SetupSnapshot,
  setupActionSide,
  setupErrorResult,
  setupScreenSatisfied,
  statusText,
} from '@/store/sending/setup-actions';
import { getApi, getState } from '@/store/state';

/** Returns the screen on which the person completes an action; null if there is none. */
function setupFlowOf(action: SetupAction, open: SetupFlow | null | undefined): SetupFlow | null {
  for (const flow of [open, action.open]) if (isRecord(flow) && isText(flow.screen)) return flow;
  const { type, params = {}, org_id = null } = action;
  const { module, agent_id, runtime } = params;
  if (type === 'enable_privacy') return { screen: 'privacy_settings', org_id };
  if (type === 'connect_module' && isText(module)) return { screen: 'module_connect', module, org_id };
  if (type === 'connect_mailbox' && isText(agent_id)) return { screen: 'agent_mailbox', agent_id };
  if (type === 'connect_runtime' && isText(runtime)) return { screen: 'runtime_connect', runtime };
  return null;
}

/**
 * Loads the data that shows whether the person has completed a setup screen, such as the status of the module that they
 * should connect. Returns null if only the service can check it.
 */
export async function setupSnapshot(flow: SetupFlow, orgId: string | null): Promise<SetupSnapshot | null> {
  const api = getApi()!;
  switch (flow.screen) {
    case 'privacy_settings': {
      const org = flow.org_id ?? orgId;
      return org ? { privacy: await api.getPrivacySettings(org) } : null;
    }
    case 'module_connect':
      return { moduleStatus: (await api.getBolmModule(flow.module ?? '')).status };
    case 'agent_mailbox':
      return { mailboxes: (await api.listMailboxes(flow.agent_id ?? '')).mailboxes.length };
    case 'runtime_connect':
      if (flow.runtime === 'codex') {
        await loadCodexStatus();
        return { runtimeState: getState().codex?.state };
      }
      await loadClaudeStatus();
      return { runtimeState: getState().claude?.state };
    default:
      return null;
  }
}

const OWN_HINTS = new Set(['not_activated', 'unknown_module', 'agent_missing']);
const SCREENS = new Set(['privacy_settings', 'module_connect', 'agent_mailbox', 'runtime_connect']);

function setupNotDoneHint({ screen }: SetupFlow, status: string | null | undefined): TextKey {
  if (status && OWN_HINTS.has(status)) return `setupCard.notDone.${status}` as TextKey;
  return SCREENS.has(screen) ? (`setupCard.notDone.${screen}` as TextKey) : 'setupCard.notDone.other';
}

type SetupResult =
  | SetupErrorResult
  /** The person hasn't completed the action. `sent` is true if the service found this out, false if this page did. */
  | { kind: 'not_done'; hint: TextKey; sent: boolean };

async function completeStep(ops: SetupActionHandlers, id: string, flow: SetupFlow): Promise<SetupResult> {
  const snapshot = await ops.snapshot(flow).catch(() => null);
  if (snapshot && !setupScreenSatisfied(flow, snapshot)) {
    return { kind: 'not_done', hint: setupNotDoneHint(flow, snapshot.moduleStatus), sent: false };
  }
  try {
    ops.apply((await ops.complete(id, true)).action);
    return { kind: 'decided' };
  } catch (failure) {
    const { code, detail } = toApiError(failure);
    if (code !== 'not_verified') throw failure;
    if (isRecord(detail?.action)) ops.apply(detail.action as SetupActionPatch);
    return { kind: 'not_done', hint: setupNotDoneHint(flow, statusText(detail)), sent: true };
  }
}

/** Accepts an action. If it needs a screen, continues once the person has closed that. Returns errors, never throws. */
export async function runSetupAction(
  ops: SetupActionHandlers,
  id: string,
  action: SetupAction,
  edits: Record<string, string> | null,
): Promise<SetupResult> {
  try {
    const { action: patch, open } = await ops.decide(id, true, edits);
    ops.apply(patch);
    const decided = readSetupAction(mergeSetupAction(action, patch))!;
    if (setupActionSide(action) === 'server' || decided.state !== 'pending' || open === null) {
      return { kind: 'decided' };
    }
    const flow = setupFlowOf(decided, open);
    if (!flow) return { kind: 'error', code: null, message: '', field: null, status: undefined };
    const { contextOrgId } = getState();
    await ops.openFlow(flow);
    // The organisation to which the person has switched doesn't know this action. They can accept it again later.
    if (getState().contextOrgId !== contextOrgId) return { kind: 'decided' };
    return await completeStep(ops, id, flow);
  } catch (failure) {
    return setupErrorResult(failure, ops);
  }
}
