/*
 * Renders one run of the history as a list item: a head that is always visible and details that
 * exist only while the row is open. The parent owns the open state and gets told about clicks. The
 * status is worked out once per render and then drives the second line, the label and the details
 * alike.
 */
import { StatusChip, type StatusChipProps } from 'bolm-ui/badge';
import type { Ref } from 'react';
import type { RunInfo } from '@/lib/records/runs';
import { translate } from '@/lib/texts/translate';
import { RunSourceIcon } from '@/triggers/run-source';
import { readTrigger } from '@/triggers/trigger';
import { formatClock, formatDateTime } from '@/ui/dates';
import { ModuleIcon } from '@/ui/module-icon';
import {
  type RunStatus,
  runDisplayStatus,
  runDuration,
  runError,
  runKind,
  runSteps,
  runTriggerTitle,
} from './history-runs';
import { RunDetails } from './run-details';

/** The colours of the status label. Completed runs have none. */
const RUN_CHIP_TONES: Record<Exclude<RunStatus, 'completed'>, StatusChipProps['tone']> = {
  running: 'accent',
  failed: 'error',
  silent: 'neutral',
  stopped: 'neutral',
};

/**
 * Picks the module's icon if a module triggered the run, with the icon of the run's source as the
 * fallback.
 */
function RunIcon({ run }: { run: RunInfo }) {
  const module = readTrigger(run.trigger)?.module_name;
  // Mail is drawn as a source, not as a module, so its name replaces the run's own source here.
  const source = <RunSourceIcon source={module === 'mail' ? module : run.source} size={16} />;
  if (!module || module === 'mail') return source;
  return <ModuleIcon name={module} size={15} box={20} mcpLetter={false} fallback={source} />;
}

function subline(run: RunInfo, status: RunStatus): string {
  // A failed run whose error yields no text still gets a second line, namely its kind.
  if (status === 'failed') return runError(run) || runKind(run);
  // An empty reason also falls back to the general text. `String` covers a reason that isn't a
  // text.
  if (status === 'silent') return String(run.silent_reason || translate('activity.silent'));
  return [runKind(run), runDuration(run), runSteps(run)].filter(Boolean).join(' · ');
}

interface AgentRunRowProps {
  run: RunInfo;
  open: boolean;
  onToggle: () => void;
  onSteps: () => void;
  /** Receives the button that opens the run's steps, which exists only while the row is open. */
  stepsRef?: Ref<HTMLButtonElement>;
}

export function AgentRunRow({ run, open, onToggle, onSteps, stepsRef }: AgentRunRowProps) {
  const status = runDisplayStatus(run);
  // Contains the run's id, so that each head points to its own body when several runs are listed.
  const id = `ap-run-${run.run_id}`;
  // React leaves out attributes that are undefined: a closed row has no `data-open`, and
  // `aria-controls` names the body only while it is rendered.
  return (
    <li className="ap-run" data-open={open || undefined}>
      <button
        type="button"
        className="ap-run-head"
        data-row
        aria-expanded={open}
        aria-controls={open ? id : undefined}
        onClick={onToggle}
      >
        <span className="ap-run-icon">
          <RunIcon run={run} />
        </span>
        <span className="ap-run-text">
          <span>{runTriggerTitle(run)}</span>
          <span data-tone={status === 'failed' ? 'err' : undefined}>{subline(run, status)}</span>
        </span>
        <span className="ap-run-end">
          <time title={formatDateTime(run.started_at)}>{formatClock(run.started_at)}</time>
          {status !== 'completed' && (
            <StatusChip tone={RUN_CHIP_TONES[status]}>{translate(`ac.act.st.${status}`)}</StatusChip>
          )}
        </span>
      </button>
      {open && (
        <div id={id} className="ap-run-body">
          <RunDetails run={run} status={status} onSteps={onSteps} stepsRef={stepsRef} />
        </div>
      )}
    </li>
  );
}
