/** What the run of an agent came to, as far as its record tells. */
interface RunOutcome {
  status?: string;
  error?: string | null;
}

/** The service also reports a stop as a failure whose error says no more than that. */
const STOPPED_ERROR_PATTERN = /^(?:stopped|cancelled|canceled|aborted|interrupted|angehalten)\.?$/i;

export const isStoppedRun = ({ status, error }: RunOutcome): boolean =>
  status === 'stopped' || status === 'cancelled' || STOPPED_ERROR_PATTERN.test(error?.trim() ?? '');

export const isFailedRun = (run: RunOutcome): boolean =>
  (run.status === 'failed' || run.status === 'error') && !isStoppedRun(run);
