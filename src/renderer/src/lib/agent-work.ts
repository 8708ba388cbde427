import type { Agent } from '@/lib/records/agents';

type Working = { status?: Partial<Agent['status']> | null };

/** Recognises the activity text "arbeitet weiter" (continues to work), which the service always sends in German. */
const isContinuingWork = (agent: Working): boolean =>
  (agent.status?.current_activity ?? '').trim().toLowerCase().startsWith('arbeitet weiter');

export function isAgentWorking(agent: Working | null | undefined, hasLiveRun = false): boolean {
  if (!agent) return false;
  const state = agent.status?.state;
  return hasLiveRun || state === 'working' || state === 'waiting' || isContinuingWork(agent);
}
