/*
 * Sums up the run behind an agent's message in a button that opens the run panel. The outer
 * component checks the ids first, so that the inner one can call its hooks with ids that are
 * there. The inner one combines the run's trace with the steps stored in the message's meta, and
 * counts from the trace if there is one.
 */
import { formatDuration } from 'bolm-ui/format';
import { Icon } from 'bolm-ui/icon';
import { isOpenTrace, stepCount } from 'bolm-ui/runs/trace';
import { normalizeSteps } from 'bolm-ui/runs/trace-items';
import type { Message } from '@/lib/records/messages';
import { currentLang, translate } from '@/lib/texts/translate';
import { useRunTraces } from '@/runs/run-trace-provider';
import { useMessageTrace } from '@/runs/use-message-trace';
import { loadChainedRuns, loadFullSteps } from '@/store/agents/run-steps';
import { openRunPanel } from '@/store/agents/runs';
import { useStore } from '@/store/state';

function Summary({ message, runId, agentId }: { message: Message; runId: string; agentId: string }) {
  const { run } = useMessageTrace(message, useRunTraces());
  const shown = useStore((state) => state.runPanelId === runId);
  const own = Array.isArray(message.meta?.steps) ? message.meta.steps : [];
  const running = run !== null && isOpenTrace(run);
  const hasSteps = own.length > 0 || Boolean(run?.info?.steps_count || run?.items.length);
  if (!running && !hasSteps) return null;

  const steps = run ? stepCount(run) : own.length;
  // A run without an end gets 0, which leaves the time out of the text below.
  const duration = run?.endedAt ? run.endedAt - run.startedAt : 0;
  // The parts that don't apply are false and get filtered out. If none is left, the button shows a
  // general label.
  const parts = [
    running && translate('d1.working'),
    !running && duration > 0 && translate('d1.worked', { time: formatDuration(duration, currentLang()) }),
    steps > 0 && translate('d1.stepsN', { n: steps }),
  ].filter(Boolean);
  const open = () => {
    // Loads only for a finished run that the panel doesn't show yet, since the call below states
    // that the run has ended. Neither load is awaited, so the panel opens at once.
    if (!shown && !running) {
      const place = {
        run_id: runId,
        agent_id: agentId,
        channel_id: message.channel_id,
        thread_root_id: message.thread_root_id ?? null,
      };
      void loadFullSteps(runId, { ...place, ended: true }, normalizeSteps(own, place));
      void loadChainedRuns(runId);
    }
    openRunPanel(runId);
  };
  return (
    <button type="button" className="msg-run" aria-expanded={shown} onClick={open}>
      {parts.join(' · ') || translate('run.panel')}
      <Icon name="chevronRight" size={12} />
    </button>
  );
}

/** Opens the run in which an agent wrote the message. */
export function RunSummaryButton({ message }: { message: Message }) {
  const { author, meta } = message;
  if (author.type !== 'agent' || !author.id || typeof meta?.run_id !== 'string' || !meta.run_id) return null;
  return <Summary message={message} runId={meta.run_id} agentId={author.id} />;
}
