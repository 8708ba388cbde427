import type { RunInfo } from '@/lib/records/runs';

export const isRunning = (run: Pick<RunInfo, 'status'>) => run.status === 'running';

/** The newer report wins, except that a finished run never runs again: reports can arrive late. */
export function mergeRunInfo(existing: RunInfo | undefined, incoming: RunInfo): RunInfo {
  if (!existing) return incoming;
  const late = !isRunning(existing) && isRunning(incoming);
  return late ? { ...incoming, ...existing } : { ...existing, ...incoming };
}
