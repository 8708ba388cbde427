/*
 * Shows the failed agent runs from the store and connects the list's actions to store calls. Each
 * entry is turned into display data during rendering: the agent's name and avatar, the place, a
 * snippet of the root message and a relative time. Restarting and dismissing catch a failed
 * request themselves and report it as a toast.
 */
import { RunErrorList, runErrorTexts } from 'bolm-ui/runs/run-error-list';
import { showToast } from 'bolm-ui/toast';
import { toApiError } from '@/lib/api/api-error';
import type { FailedRun } from '@/lib/records/runs';
import { currentLang } from '@/lib/texts/translate';
import { dismissRunErrorItem, openRunErrorSource, restartRun } from '@/store/agents/runs';
import { useStore } from '@/store/state';
import { AgentAvatar } from '@/ui/agent-avatar';
import { formatRelative } from '@/ui/dates';
import { toastJumpFailure } from '@/ui/go-to-message';
import { useKnownAgents } from '@/ui/known-agents';
import { toastFailure } from '@/ui/use-request';
import { authorAndSnippet } from './thread-words';
import { usePlaceOf } from './use-place-of';

/** Runs that are being restarted. A second click must not start them twice. */
const restarting = new Set<string>();

async function restart(run: FailedRun): Promise<void> {
  // The check and the `add` both happen before the first `await`, so a second click can't slip in
  // between them.
  if (restarting.has(run.run_id)) return;
  restarting.add(run.run_id);
  try {
    await restartRun(run.run_id);
  } catch (error) {
    toastFailure({ text: runErrorTexts[currentLang()].restartFailed }, error);
  } finally {
    // Runs after success and failure alike. Without it, a run whose restart failed would stay
    // blocked.
    restarting.delete(run.run_id);
  }
}

async function dismiss(run: FailedRun): Promise<void> {
  try {
    await dismissRunErrorItem(run);
  } catch (error) {
    const title = runErrorTexts[currentLang()].dismissFailed;
    showToast({ title, tone: 'error', failed: toApiError(error).request });
  }
}

export function RunErrorsPanel() {
  const { items } = useStore((state) => state.runErrors);
  const agents = useKnownAgents().byId;
  const placeOf = usePlaceOf();
  // Must stay below the hooks, as React needs them to be called in the same order on each render.
  if (items.length === 0) return null;
  return (
    <RunErrorList
      language={currentLang()}
      items={items.map((error) => ({
        error,
        name: agents.get(error.agent_id)?.name ?? '',
        avatar: <AgentAvatar agentId={error.agent_id} size={28} still />,
        place: error.channel ? placeOf(error.channel) : '',
        root: error.root ? authorAndSnippet(error.root) : '',
        time: formatRelative(error.failed_at),
      }))}
      onOpen={async (run) => toastJumpFailure(await openRunErrorSource(run))}
      onRestart={restart}
      onDismiss={dismiss}
    />
  );
}
