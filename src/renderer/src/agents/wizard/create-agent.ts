import { isRecord, isText } from 'bolm-ui/fields';
import { toApiError } from '@/lib/api/api-error';
import type { SetupAction } from '@/lib/records/setup';
import { translate } from '@/lib/texts/translate';
import { addMissingAgent, reloadAgents, removeAgent } from '@/store/agents/agents';
import { creationOf, findCreated, type Creation as LostCreation } from '@/store/agents/lost-creation';
import { patchSetupAction } from '@/store/sending/setup-actions';
import { getApi, getState } from '@/store/state';
import type { NewAgentPrefill } from '@/store/types';
import { toastFailure } from '@/ui/use-request';
import { connectionDraftOf } from '../modules/connection-rules';
import { newAgentOf, type WizardDraft } from './draft';

/** The state of earlier attempts to create the agent. A retry continues from it, so that only one agent is created. */
export interface Creation {
  /** Whether the guide is creating the agent or has created it. */
  accepted?: boolean;
  agentId?: string;
  /** The organisation in which the agent is created. The person may have left it when the agent is deleted again. */
  orgId?: string | null;
  /** An attempt that got no response. It may have created the agent. */
  lost?: LostCreation;
  /** Whether the person has discarded the agent. */
  discarded?: boolean;
}

type Setup = NonNullable<NewAgentPrefill['setup']>;

/** Accepts the guide's suggestion. If that was already decided, returns the suggestion as it is now. */
async function acceptAction(actionId: string, draft: WizardDraft): Promise<SetupAction> {
  const api = getApi()!;
  const { name, job, instructions } = newAgentOf(draft);
  try {
    return (await api.decideSetupAction(actionId, true, { name, job, instructions })).action;
  } catch (failure) {
    const error = toApiError(failure);
    if (error.code !== 'already_decided') throw error;
    const known = error.detail?.action;
    return isRecord(known) ? (known as unknown as SetupAction) : (await api.getSetupAction(actionId)).action;
  }
}

/** Returns the id of the agent that the guide has created; undefined if it has withdrawn its suggestion or failed. */
async function agentOfSetup({ actionId, channelId }: Setup, draft: WizardDraft, creation: Creation) {
  const action = await acceptAction(actionId, draft).catch((failure) => {
    if (toApiError(failure).status === 404) return null;
    throw failure;
  });
  if (action) patchSetupAction(channelId, actionId, action);
  const agentId = action?.result?.agent_id;
  creation.accepted = action !== null && !['dismissed', 'failed'].includes(action.state);
  if (creation.accepted && !isText(agentId)) throw new Error(translate('ac.new.setupPending'));
  return isText(agentId) ? agentId : undefined;
}

/** Creates the agent, or completes the one from an earlier attempt. Returns its id. */
export async function createAgentFromWizard(
  draft: WizardDraft,
  creation: Creation,
  setup: Setup | undefined,
): Promise<string> {
  const api = getApi()!;
  const agent = newAgentOf(draft);
  creation.orgId = getState().contextOrgId;
  if (creation.lost) creation.agentId ??= (await findCreated(creation.lost))?.id;
  if (setup) creation.agentId ??= await agentOfSetup(setup, draft, creation);
  if (!creation.agentId) {
    const asked = creationOf(agent.name);
    try {
      creation.agentId = (await api.createAgent(agent)).id;
      return creation.agentId;
    } catch (failure) {
      const error = toApiError(failure);
      creation.agentId = error.createdAgentId;
      if (!error.refused) creation.lost ??= asked;
      throw error;
    }
  }
  // Also reset settings from an earlier attempt that the person has removed since, but not those made by the guide.
  const all = { ...agent, os_access: draft.level, triggers: agent.triggers ?? [] };
  await api.updateAgent(creation.agentId, setup ? agent : all);
  return creation.agentId;
}

/** Enables only the chosen modules and returns those that failed. With `byGuide`, they keep the guide's settings. */
export async function switchOnModules(
  agentId: string,
  chosen: readonly string[],
  byGuide = false,
): Promise<readonly string[]> {
  if (chosen.length === 0 && !byGuide) return [];
  try {
    const api = getApi()!;
    const { modules = [] } = await api.getConnections(agentId);
    const known = connectionDraftOf(byGuide ? modules : []);
    await api.updateConnections(agentId, {
      modules: modules.map(({ module_name }) => {
        const enabled = chosen.includes(module_name);
        const { events = [], polling = [], blocked = [] } = (enabled && known[module_name]) || {};
        return { module_name, enabled, events, polling, blocked_tools: blocked };
      }),
    });
    return chosen.filter((name) => !modules.some(({ module_name }) => module_name === name));
  } catch {
    return chosen;
  }
}

/** Deletes the agent if an earlier attempt has created it. */
export async function deleteCreatedAgent({ agentId, lost, orgId }: Creation): Promise<void> {
  if (!agentId && !lost) return;
  try {
    const made = agentId ?? (lost && (await findCreated(lost, orgId))?.id);
    if (made) await removeAgent(made, orgId);
  } catch (failure) {
    toastFailure('ac.new.notDiscarded', failure);
    void reloadAgents();
  }
}

/** Adds the new agent to the list of agents, unless the person has left `orgId`, where it was created. */
export async function showNewAgent(agentId: string, draft: WizardDraft, orgId: string | null): Promise<void> {
  await reloadAgents();
  if (getState().contextOrgId !== orgId) return;
  const { name, slug, job, runtime, avatar_color, icon } = newAgentOf(draft);
  addMissingAgent({
    id: agentId,
    name,
    slug,
    job,
    runtime,
    avatar_color,
    icon,
    is_active: true,
    status: { state: 'idle' },
  });
}
