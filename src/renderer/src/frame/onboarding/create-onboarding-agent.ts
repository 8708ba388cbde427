import { critterColors, lookIcon } from 'bolm-ui/critter/look';
import { slugify } from '@/lib/slug';
import { translate } from '@/lib/texts/translate';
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

/** Going back and on again makes no second one: the agent that exists stays as it is. */
export async function createOnboardingAgent(key: string, state: OnboardingState): Promise<void> {
  const task = taskOf(state);
  const name = agentNameOf(state).trim();
  if (!task || !name) return;
  const color = colorIndexOf(state);
  let { agentId } = state;
  if (!agentId) {
    const own = task.id === 'own' && state.ownText?.trim();
    const job = own || translate(`ob.task.${task.id}.text`);
    const slug = slugify(name);
    const seed = state.seed ?? `${slug}-${Date.now().toString(36)}`;
    const icon = lookIcon('cat', seed);
    const { contextOrgId } = getState();
    if (state.seed) agentId = await findMade(icon);
    else changeOnboarding(key, { seed });
    // In another organisation by now, the agent would be made there.
    if (getState().contextOrgId !== contextOrgId) return;
    agentId ??= (
      await getApi()!.createAgent({
        name,
        slug,
        job,
        instructions: job,
        runtime: 'zavi',
        avatar_color: critterColors[color] ?? critterColors[0],
        icon,
      })
    ).id;
    // A reload from here on must not make another.
    changeOnboarding(key, { agentId });
  }
  await reloadAgents();
  changeOnboarding(key, (now) => ({ name, color, agentId, step: nextOnboardingStep(now) }));
}
