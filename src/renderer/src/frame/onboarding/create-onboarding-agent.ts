import { critterColors, lookIcon } from 'bolm-ui/critter/look';
import { slugify } from '@/lib/slug';
import { translate } from '@/lib/texts/translate';
import { updateAgentFields } from '@/store/agents/agent-fields';
import { reloadAgents } from '@/store/agents/agents';
import { getApi, getState } from '@/store/state';
import { changeOnboarding } from './onboarding-state';
import { colorIndexOf, nextOnboardingStep, type OnboardingState, taskOf } from './steps';

export const agentNameOf = (state: OnboardingState): string => {
  const task = taskOf(state);
  return state.name ?? (task ? translate(`ob.task.${task.id}.name`) : '');
};

/** Finds the agent of an earlier attempt by its id, or by its icon if the response with the id got lost. */
async function findCreated(id: string | undefined, icon: string): Promise<string | undefined> {
  const agents = await getApi()!.listAgents();
  return agents.find((agent) => agent.id === id || agent.icon === icon)?.id;
}

/** Creates the agent. If the person went back and changed something, updates the existing one instead. */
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
  let agentId = state.seed && (await findCreated(state.agentId, icon));
  // If the person has switched to another organisation, the agent would be created there.
  if (getState().contextOrgId !== contextOrgId) return;
  if (agentId) {
    if (state.made !== made) await updateAgentFields(agentId, fields);
  } else {
    changeOnboarding(key, { seed, made });
    agentId = (await getApi()!.createAgent({ ...fields, runtime: 'zavi', icon })).id;
  }
  // Saved immediately, so that a reload doesn't lead to a second agent.
  changeOnboarding(key, { agentId, made });
  await reloadAgents();
  changeOnboarding(key, (now) => ({ name, color, agentId, step: nextOnboardingStep(now) }));
}
