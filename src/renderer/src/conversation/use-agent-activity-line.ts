import type { Agent } from '@/store/records';
import { queuedText } from './coordination';
import { newestOpenRun, runSentence, useLiveRuns } from './live-runs';

/** What an agent does right now, in one line; null while it rests. */
export function useAgentActivityLine(agent: Agent | null | undefined): string | null {
  const run = newestOpenRun(useLiveRuns(), agent?.id);
  if (!agent) return null;
  if (agent.status.queued) return queuedText(agent.status.queued);
  if (run) return run.task ? `${run.task}…` : runSentence(run);
  return agent.status.current_activity?.trim() || null;
}
