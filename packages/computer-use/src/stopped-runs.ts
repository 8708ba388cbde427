const GRACE_MS = 15_000;

/** Kept apart from what is shown, so that a stopped run stays stopped when its agent has left the screen. */
const runs = new Set<string>();
const agents = new Map<string, { at: number; runKnown: boolean }>();
const held = new Map<string, readonly string[]>();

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

/** Refuses what these runs ask for while the service is told to stop them, until the returned function is called. */
export function holdRuns(agentId: string, runIds: readonly string[]): () => void {
  held.set(agentId, runIds);
  return () => {
    // The person may have stopped its next run since.
    if (held.get(agentId) === runIds) held.delete(agentId);
  };
}

export function isStopped(agentId: string | undefined, runId: string | null | undefined): boolean {
  if (runId && runs.has(runId)) return true;
  if (!agentId) return false;
  const holding = held.get(agentId);
  if (holding && (!runId || holding.length === 0 || holding.includes(runId))) return true;
  const stop = agents.get(agentId);
  // Another run is known to be another one only when the stopped one has a name.
  return Boolean(stop && Date.now() - stop.at < GRACE_MS && !(runId && stop.runKnown));
}
