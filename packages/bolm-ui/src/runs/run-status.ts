/** The fields of a run's record that say how it ended. */
interface RunOutcome {
  status?: string;
  error?: string | null;
}

/** The service may report a stopped run as failed. Its error then only says that it was stopped. */
const STOPPED_ERROR_PATTERN = /^(?:stopped|cancelled|canceled|aborted|interrupted|angehalten)\.?$/i;

export const isStoppedRun = ({ status, error }: RunOutcome): boolean =>
  status === 'stopped' || status === 'cancelled' || STOPPED_ERROR_PATTERN.test(error?.trim() ?? '');

export const isFailedRun = (run: RunOutcome): boolean =>
  (run.status === 'failed' || run.status === 'error') && !isStoppedRun(run);
