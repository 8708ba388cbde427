/*
 * Draws one run as a panel with its trigger, its steps and, at the end, its live state or the
 * outcome of loading. The trace comes from RunTraceProvider, which builds it from the store, so
 * the panel must be rendered below that provider. useRunSteps starts the loading and returns the
 * function that the retry buttons call, while the progress is read from `fullSteps`. Without a
 * trace, a plain frame shows the skeleton, the error or the empty state instead.
 */
import { EmptyState } from 'bolm-ui/empty-state';
import { ErrorState } from 'bolm-ui/error-state';
import { LoadingSwitch } from 'bolm-ui/loading-switch';
import { PanelFrame } from 'bolm-ui/panel-frame';
import { finishTrace } from 'bolm-ui/runs/build-traces';
import { isOpenTrace, type RunTrace } from 'bolm-ui/runs/trace';
import { TraceContext } from 'bolm-ui/runs/trace-context';
import { RunLive, RunTraceView } from 'bolm-ui/runs/trace-view';
import { type ReactNode, useCallback, useEffect, useMemo } from 'react';
import type { Message } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { answersAfter, loadChainedRuns, loadFullSteps } from '@/store/agents/run-steps';
import { closePanel } from '@/store/panels';
import { useStore } from '@/store/state';
import type { AppState } from '@/store/types';
import { hasTriggerMeta, readTrigger, type Trigger } from '@/triggers/trigger';
import { PanelBackButton } from '@/ui/panel-back-button';
import { useServiceTime } from './clock';
import { RunSkeleton } from './run-skeleton';
import { useRunTraces } from './run-trace-provider';
import { RunTriggerBrief } from './run-trigger-brief';
import { useTraceRenderContext } from './trace-render-context';
import './texts';
import './runs.css';

/**
 * Finds the message in which an agent answered during the run. Lists are searched before threads
 * and the first match is returned, so the order matters if a run has posted more than once.
 */
function answerOf(
  { lists, threads }: Pick<AppState, 'lists' | 'threads'>,
  runId: string,
): Message | undefined {
  for (const { items } of [...Object.values(lists), ...Object.values(threads)]) {
    // Messages that don't come from an agent can carry a run's id as well, so the author is also
    // compared.
    const answer = items.find(({ meta, author }) => meta?.run_id === runId && author.type === 'agent');
    if (answer) return answer;
  }
  return undefined;
}

/** Returns the run's own trigger. If it has none or a message started the run, returns the one stored in the answer. */
function triggerOf(run: RunTrace, answer: Message | undefined): Trigger | null {
  // A run without `info` passes this check too, because undefined differs from 'message'.
  if (run.info?.source !== 'message' && run.trigger) return readTrigger(run.trigger);
  return hasTriggerMeta(answer?.meta) ? readTrigger(answer?.meta?.trigger) : null;
}

/**
 * Starts the loading of the run's steps and of the runs chained to it, and returns the loader for
 * a retry. `run` is null as long as there is no trace, and then the run counts as not ended.
 */
function useRunSteps(runId: string, run: RunTrace | null) {
  const ended = run !== null && !isOpenTrace(run);
  // Steps count from 1. If an event brought step 2 first, the first stored step isn't 1, so the
  // beginning still has to be loaded.
  const isWhole = useStore(({ steps }) => steps[runId]?.[0]?.seq === 1);
  const { agentId, channelId = null, threadRootId = null } = run ?? {};
  // The place of the run is passed only once its agent is known. `load` is then a new function,
  // but the effect below doesn't depend on it, so learning the place alone causes no second load.
  const load = useCallback(
    () =>
      loadFullSteps(
        runId,
        agentId
          ? { agent_id: agentId, channel_id: channelId, thread_root_id: threadRootId, ended }
          : undefined,
      ),
    [runId, agentId, channelId, threadRootId, ended],
  );
  // New steps of a live run arrive as events. Only those from before the page was opened must be loaded.
  // biome-ignore lint/correctness/useExhaustiveDependencies: a failed load is repeated only on request
  useEffect(() => {
    // An ended run is loaded even if step 1 is there. When a live run ends, `loadFullSteps` is
    // therefore called again, and it decides whether that needs a request.
    if (ended || !isWhole) void load();
  }, [runId, ended, isWhole]);
  const lists = useStore((state) => state.lists);
  const threads = useStore((state) => state.threads);
  const runInfo = useStore((state) => state.runInfo);
  // Joined to a string, because the array is new after any change to the messages. The effect
  // below compares strings by value and runs again only if the ids differ.
  const following = useMemo(
    () => answersAfter({ lists, threads, runInfo }, runId).map(({ meta }) => meta?.run_id),
    [lists, threads, runInfo, runId],
  ).join(' ');
  // biome-ignore lint/correctness/useExhaustiveDependencies: reloads only when another run continues the chain
  useEffect(() => void loadChainedRuns(runId), [runId, following]);
  return load;
}

const StepsFailed = ({ onRetry }: { onRetry: () => void }) => (
  <ErrorState size="section" error={null} title={translate('activity.loadFailed')} onRetry={onRetry} />
);

/**
 * Frame for the states in which there is no trace that RunTraceView could draw.
 */
const PlainPanel = ({ children }: { children: ReactNode }) => (
  <PanelFrame title={translate('run.panel')} actions={<PanelBackButton />} onClose={closePanel}>
    {children}
  </PanelFrame>
);

/** Shows one agent run from start to end, live while it is running. */
export function RunStepsPanel({ runId }: { runId: string }) {
  const traces = useRunTraces();
  const trace = traces.get(runId);
  const lists = useStore((state) => state.lists);
  const threads = useStore((state) => state.threads);
  const answer = useMemo(() => answerOf({ lists, threads }, runId), [lists, threads, runId]);
  const status = useStore((state) => state.fullSteps[runId]);
  const run = useMemo(() => (trace ? finishTrace(trace, answer?.content) : null), [trace, answer]);
  const live = run !== null && isOpenTrace(run);
  // The clock must also tick after this run has ended if a run it handed work to is still open. If
  // `r` is done and its child `s` is live, `s` still needs the current time.
  const goesOn = live || [...traces.values()].some((each) => each.parentRunId === runId && isOpenTrace(each));
  const context = useTraceRenderContext(traces, useServiceTime(goesOn));
  const retry = useRunSteps(runId, run);

  // This return must stay below the hooks, since React needs the same hooks in each render. The
  // status is still undefined in the first render, because loading starts in an effect, so that
  // counts as loading.
  if (!run) {
    return (
      <PlainPanel>
        {status === 'error' && <StepsFailed onRetry={retry} />}
        {status === 'done' && (
          <EmptyState icon="history" title={translate('state.runStepsTitle')}>
            {translate('run.noSteps')}
          </EmptyState>
        )}
        {(status === undefined || status === 'loading') && <RunSkeleton />}
      </PlainPanel>
    );
  }
  // While the run is live, neither an error nor the note about missing steps is shown, because
  // steps can still arrive as events.
  const empty = run.items.length === 0;
  return (
    <TraceContext value={context}>
      <RunTraceView
        run={run}
        onClose={closePanel}
        expandThoughts
        action={<PanelBackButton />}
        end={
          <>
            {!run.stopped && <RunLive run={run} />}
            <LoadingSwitch loading={status === 'loading' && empty} placeholder={<RunSkeleton />}>
              {status === 'error' && !live && <StepsFailed onRetry={retry} />}
              {empty && status === 'done' && !live && <p className="run-note">{translate('run.noSteps')}</p>}
            </LoadingSwitch>
          </>
        }
      >
        <RunTriggerBrief run={run} trigger={triggerOf(run, answer)} />
      </RunTraceView>
    </TraceContext>
  );
}
