import { critterColors, lookIcon } from 'bolm-ui/critter/look';
import type { AgentPatch } from '@/lib/api/agents';
import { ApiError } from '@/lib/api/api-error';
import { slugify } from '@/lib/slug';
import { translate } from '@/lib/texts/translate';
import { updateAgentFields } from '@/store/agent-fields';
import { reloadAgents } from '@/store/agents';
import { getApi, getState } from '@/store/state';
import { changeOnboarding } from './onboarding-state';
import { colorIndexOf, nextOnboardingStep, type OnboardingState, taskOf } from './steps';

export const agentNameOf = (state: OnboardingState): string => {
  const task = taskOf(state);
  return state.name ?? (task ? translate(`ob.task.${task.id}.name`) : '');
};

/** The answer to an earlier try may have got lost, or the page was loaded anew before it came. */
async function findMade(icon: string): Promise<string | undefined> {
  const agents = await getApi()!.listAgents();
  return agents.find((agent) => agent.icon === icon)?.id;
}

/** False when it has been deleted meanwhile. */
async function changeMade(agentId: string, fields: AgentPatch): Promise<boolean> {
  try {
    await updateAgentFields(agentId, fields);
    return true;
  } catch (failure) {
    if (failure instanceof ApiError && failure.isMissing) return false;
    throw failure;
  }
}

/** Going back and on again makes no second one: the agent that exists becomes what the person wants by now. */
export async function createOnboardingAgent(key: string, state: OnboardingState): Promise<void> {
  const task = taskOf(state);
  const name = agentNameOf(state).trim();
  if (!task || !name) return;
  const color = colorIndexOf(state);
  const own = task.id === 'own' && state.ownText?.trim();
  const job = own || translate(`ob.task.${task.id}.text`);
  const slug = slugify(name);
  const avatar_color = critterColors[color] ?? critterColors[0];
  const fields = { name, slug, job, instructions: job, avatar_color };
  const made = JSON.stringify(fields);
  const seed = state.seed ?? `${slug}-${Date.now().toString(36)}`;
  const icon = lookIcon('cat', seed);
  const { contextOrgId } = getState();
  let agentId = state.agentId ?? (state.seed && (await findMade(icon)));
  // In another organisation by now, the agent would be made there.
  if (getState().contextOrgId !== contextOrgId) return;
  if (agentId && state.made !== made && !(await changeMade(agentId, fields))) agentId = undefined;
  if (!agentId) {
    changeOnboarding(key, { seed, made });
    agentId = (await getApi()!.createAgent({ ...fields, runtime: 'zavi', icon })).id;
  }
  // A reload from here on must not make another.
  changeOnboarding(key, { agentId, made });
  await reloadAgents();
  changeOnboarding(key, (now) => ({ name, color, agentId, step: nextOnboardingStep(now) }));
}
