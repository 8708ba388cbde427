import type { RunInfo } from '@/lib/records/runs';

export const isRunning = (run: Pick<RunInfo, 'status'>) => run.status === 'running';

/** Merges two reports of a run. The incoming one wins, unless it arrives late and shows a finished run as running. */
export function mergeRunInfo(existing: RunInfo | undefined, incoming: RunInfo): RunInfo {
  if (!existing) return incoming;
  const late = !isRunning(existing) && isRunning(incoming);
  return late ? { ...incoming, ...existing } : { ...existing, ...incoming };
}
