const GRACE_MS = 15_000;

/** Stopped runs. They stay stopped even after their agent has left the capsule. */
const runs = new Set<string>();
/** The last Stop of each agent. */
const agents = new Map<string, { at: number; runId: string | null }>();

/** Notes that the person has stopped a run. Without its id, all requests of the agent are refused for a short time. */
export function noteStopped(agentId: string, runId: string | null): void {
  if (runId) runs.add(runId);
  agents.set(agentId, { at: performance.now(), runId });
}

/** Lets these runs continue, because the service has refused to stop them. */
export function letRunsContinue(agentId: string, runIds: readonly (string | null)[]): void {
  for (const runId of runIds) if (runId) runs.delete(runId);
  // The person may have stopped the agent's next run since.
  if (runIds.includes(agents.get(agentId)?.runId ?? null)) agents.delete(agentId);
}

export function isStopped(agentId: string | undefined, runId: string | null | undefined): boolean {
  if (runId && runs.has(runId)) return true;
  if (!agentId) return false;
  const stop = agents.get(agentId);
  // A request is known to belong to another run only if both it and the stopped run have an id.
  return Boolean(stop && performance.now() - stop.at < GRACE_MS && !(runId && stop.runId));
}
