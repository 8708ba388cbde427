const GRACE_MS = 15_000;

/** Kept apart from what is shown, so that a stopped run stays stopped when its agent has left the screen. */
const runs = new Set<string>();
const agents = new Map<string, { at: number; runKnown: boolean }>();

/** The person stopped this agent; without a run id everything that it asks for is refused for a moment. */
export function noteStopped(agentId: string, runId: string | null): void {
  if (runId) runs.add(runId);
  agents.set(agentId, { at: Date.now(), runKnown: Boolean(runId) });
}

/** The service has refused to stop them. */
export function noteGoingOn(agentId: string, runIds: readonly (string | null)[]): void {
  for (const runId of runIds) if (runId) runs.delete(runId);
  agents.delete(agentId);
}

export function isStopped(agentId: string | undefined, runId: string | null | undefined): boolean {
  if (runId && runs.has(runId)) return true;
  if (!agentId) return false;
  const stop = agents.get(agentId);
  // Another run is known to be another one only when the stopped one has a name.
  return Boolean(stop && Date.now() - stop.at < GRACE_MS && !(runId && stop.runKnown));
}
