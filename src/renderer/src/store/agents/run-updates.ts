import { isStoppedRun } from 'bolm-ui/runs/run-status';
import type { RunInfo } from '@/lib/records/runs';
import { counters, getApi, getBridge, getState, setState } from '../state';
import { applyRunToActivity } from './activity';
import { isRunning, mergeRunInfo } from './run-info';
import { loadMissedSteps, pruneRunInfo } from './run-steps';
import { clearTyping } from './typing';

const REFRESH_LIMIT = 100;

export function applyRunUpdate(run: RunInfo): void {
  const { agents } = getState();
  const finished = !isRunning(run);
  const agentId = run.agent_id || agents.find((agent) => agent.status.current_run_id === run.run_id)?.id;
  if (finished && agentId) {
    const status = isStoppedRun(run) ? 'stopped' : String(run.status);
    getBridge()?.overlay?.run({ agentId, runId: run.run_id, status });
  }
  applyRunToActivity(run);
  setState(({ runInfo, steps }) => ({
    runInfo: pruneRunInfo({ ...runInfo, [run.run_id]: mergeRunInfo(runInfo[run.run_id], run) }, steps),
  }));
  if (finished && run.agent_id) {
    const places = [run, ...(run.posted ?? [])].flatMap((place) => place.channel_id || []);
    clearTyping(run.agent_id, places.length > 0 ? places : undefined);
  }
}

/** Returns the runs that haven't ended as far as the page knows. */
export function liveRunIds(): string[] {
  const { steps, runInfo } = getState();
  const seen = Object.keys(steps).filter((id) => !runInfo[id] || isRunning(runInfo[id]));
  const silent = Object.values(runInfo).filter((run) => isRunning(run) && !steps[run.run_id]);
  return [...seen, ...silent.map((run) => run.run_id)];
}

/** Reloads the runs. With `live`, used after a disconnect, the service also returns all current runs. */
export async function refreshRuns(runIds: string[], options: { live?: boolean } = {}): Promise<void> {
  if (runIds.length === 0 && !options.live) return;
  if (options.live) loadMissedSteps(runIds);
  const generation = counters.loadGeneration;
  const runs = await getApi()
    ?.getRuns(runIds.slice(0, REFRESH_LIMIT), options)
    .catch(() => null);
  if (!runs || generation !== counters.loadGeneration) return;
  for (const run of runs) applyRunUpdate(run);
}
