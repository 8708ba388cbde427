import {
  emptyRunErrors,
  loadedRunErrors,
  withoutDismissedRun,
  withoutRetriedRun,
} from 'bolm-ui/runs/run-errors';
import { throwUnlessGone, toApiError } from '@/lib/api/api-error';
import { coalesced } from '@/lib/coalesced';
import type { FailedRun, RunInfo } from '@/lib/records/runs';
import { openChannelIfKnown } from '@/store/conversations/channels';
import { jumpToMessage } from '@/store/conversations/jump-to-message';
import type { OpenResult } from '@/store/conversations/threads';
import { closePanel, openPanel, type PanelOptions, panelBack } from '../panels';
import { counters, getApi, getState, setState } from '../state';
import { mergeRunInfo } from './run-info';

const RELOAD_DELAY_MS = 800;

// The run panel

/** Shows the run. If it is already shown, goes back to the previous panel or closes this one. */
export function openRunPanel(runId: string, options?: PanelOptions): void {
  if (getState().runPanelId !== runId) openPanel({ kind: 'run', id: runId }, options);
  else if (!panelBack()) closePanel();
}

/** `fromCol` is the agent from whose activity page the run is opened. The back button leads there. */
export function showRunInfo(run: RunInfo, { fromCol }: { fromCol?: string } = {}): void {
  setState(({ runInfo }) => ({
    runInfo: { ...runInfo, [run.run_id]: mergeRunInfo(runInfo[run.run_id], run) },
  }));
  openRunPanel(run.run_id);
  if (fromCol && getState().runPanelId === run.run_id) {
    setState({ panelBack: [{ kind: 'activity', id: fromCol }] });
  }
}

// Failed runs

let lastLoad = 0;

export async function loadRunErrors(): Promise<void> {
  const api = getApi();
  if (!api || getState().phase !== 'ready') return;
  const load = ++lastLoad;
  const generation = counters.loadGeneration;
  const isStale = () => load !== lastLoad || generation !== counters.loadGeneration;
  try {
    const answer = await api.listRunErrors();
    if (!isStale()) setState({ runErrors: loadedRunErrors(answer) });
  } catch (failure) {
    if (isStale() || !toApiError(failure).isMissing) return;
    setState({ runErrors: { ...emptyRunErrors, loaded: true, missing: true } });
  }
}

export const scheduleRunErrorsReload = coalesced(RELOAD_DELAY_MS, () => loadRunErrors());

export async function restartRun(runId: string): Promise<void> {
  // Reload even after a failure, because the run may have restarted although the response got lost.
  await getApi()!.retryRun(runId).finally(scheduleRunErrorsReload);
  setState(({ runErrors }) => ({ runErrors: withoutRetriedRun(runErrors, runId) }));
}

export async function dismissRunErrorItem(item: FailedRun): Promise<void> {
  const generation = counters.loadGeneration;
  const at = getState().runErrors.items.findIndex((entry) => entry.run_id === item.run_id);
  setState(({ runErrors }) => ({ runErrors: withoutDismissedRun(runErrors, item.run_id) }));
  try {
    await getApi()!.dismissRunError(item.run_id).catch(throwUnlessGone);
  } catch (failure) {
    if (at >= 0 && generation === counters.loadGeneration) putBack(item, at);
    throw failure;
  }
}

/** Restores only this run and not the old list, because other failed runs may have been added or removed since. */
function putBack(item: FailedRun, at: number): void {
  const { runErrors } = getState();
  if (runErrors.items.some((entry) => entry.run_id === item.run_id)) return;
  setState({
    runErrors: { ...runErrors, items: runErrors.items.toSpliced(at, 0, item), total: runErrors.total + 1 },
  });
}

/** Opens the message that the failed run was about, or at least its channel. */
export async function openRunErrorSource(item: FailedRun): Promise<OpenResult> {
  const { channel_id: channelId, message_id: messageId, thread_root_id: rootId } = item;
  if (!channelId) return 'missing';
  if (!messageId) return openChannelIfKnown(channelId) ? 'ok' : 'missing';
  const withThread = rootId === messageId;
  return jumpToMessage({ channelId, messageId, threadRootId: item.message_thread_root_id, withThread });
}
