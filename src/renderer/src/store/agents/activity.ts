/*
 * Keeps the lists of runs per agent in the store, one list for each filter that has been loaded.
 * Pages fetched from the service and single run updates go through the same merge, so a run
 * appears once per list, newest first. Requests remember the load generation and check it again
 * after waiting, because the store may have moved on meanwhile. After a disconnect, the missed
 * runs are either applied one by one or the list is loaded afresh.
 */
import { isStoppedRun } from 'bolm-ui/runs/run-status';
import { errorOrigin, toApiError } from '@/lib/api/api-error';
import type { RunInfo } from '@/lib/records/runs';
import { counters, getApi, getState, setState } from '../state';
import type { ActivityPage } from '../types';
import { mergeRunInfo } from './run-info';

const ACTIVITY_PAGE_SIZE = 30;

export type ActivityFilter = 'failed' | 'modules' | 'schedule';

const FILTERS: (ActivityFilter | null)[] = [null, 'failed', 'modules', 'schedule'];

/**
 * The unfiltered list has the bare agent id as its key, a filtered one a suffix: "a1" and
 * "a1:failed". applyRunToActivity cuts the id off at the first colon, so an agent id must not
 * contain one.
 */
export const activityKey = (agentId: string, filter?: ActivityFilter | null): string =>
  filter ? `${agentId}:${filter}` : agentId;

function activityMatches(run: RunInfo, filter?: ActivityFilter | null): boolean {
  if (filter === 'failed') return (run.status === 'failed' || run.status === 'error') && !isStoppedRun(run);
  if (filter === 'modules') return run.source === 'module_event' || run.source === 'polling';
  // Without a filter every run matches. Only 'schedule' gets as far as the comparison.
  return !filter || run.source === 'schedule';
}

/** Merges entries for the same run and sorts the runs by start time, newest first. */
function mergeActivityRuns(entries: RunInfo[]): RunInfo[] {
  const runs = new Map<string, RunInfo>();
  for (const run of entries) runs.set(run.run_id, mergeRunInfo(runs.get(run.run_id), run));
  return [...runs.values()].sort((a, b) => {
    // Start times are compared as strings, so they need one common sortable format. A run without
    // a start time counts as '' and sinks to the end.
    const [first, second] = [a.started_at ?? '', b.started_at ?? ''];
    return first === second ? 0 : first > second ? -1 : 1;
  });
}

/**
 * Creates the page with defaults if it doesn't exist. Callers that have waited must therefore
 * check first, or they would bring back a deleted list.
 */
const patchPage = (key: string, patch: Partial<ActivityPage>) =>
  setState(({ activity }) => ({
    activity: {
      ...activity,
      [key]: {
        ...(activity[key] ?? {
          items: [],
          loading: false,
          hasMore: true,
          error: null,
          missing: false,
          cursor: null,
        }),
        ...patch,
      },
    },
  }));

const cursorAt = (run: RunInfo | undefined) =>
  run?.started_at ? { at: run.started_at, id: run.run_id } : null;

export async function loadActivity(
  agentId: string,
  more = false,
  filter: ActivityFilter | null = null,
): Promise<void> {
  const key = activityKey(agentId, filter);
  const page = getState().activity[key];
  if (page?.loading || (more && !page?.hasMore)) return;
  // The saved cursor marks the end of the last response. The last item shown is only a fallback,
  // since filtering and live runs can change the list independently of it.
  const cursor = more ? (page!.cursor ?? cursorAt(page!.items.at(-1))) : null;
  const generation = counters.loadGeneration;
  // If the list no longer exists, the agent was deleted in the meantime.
  const isStale = () => generation !== counters.loadGeneration || !getState().activity[key];
  // Set before the request, so that a second call for the same list returns early. The items stay
  // visible meanwhile.
  patchPage(key, { loading: true, error: null, missing: false });
  try {
    const answer = await getApi()!.listActivity(agentId, {
      limit: ACTIVITY_PAGE_SIZE,
      before: cursor?.at,
      beforeId: cursor?.id,
      kind: filter ?? undefined,
    });
    if (isStale()) return;
    const runs = answer.map((run): RunInfo => ({ ...run, agent_id: run.agent_id ?? agentId }));
    // Read after the wait, because run updates may have changed the items since the request began.
    const shown = getState().activity[key]!.items;
    // Dropped entries count towards a full page: 28 runs plus 2 dropped make 30, so more may
    // follow.
    patchPage(key, {
      items: (more ? mergeActivityRuns([...shown, ...runs]) : withLiveRuns(runs, shown)).filter((run) =>
        activityMatches(run, filter),
      ),
      loading: false,
      hasMore: answer.length + (answer.dropped ?? 0) >= ACTIVITY_PAGE_SIZE,
      cursor: cursorAt(runs.at(-1)) ?? cursor,
    });
  } catch (failure) {
    if (isStale()) return;
    const error = toApiError(failure);
    // A failed first load sets hasMore to false, while a failed further page leaves it true and
    // can be tried again. catchUpActivity recognises a failed first load by this combination with
    // an error.
    patchPage(key, {
      loading: false,
      ...(!more && { hasMore: false }),
      error: error.isMissing ? null : error.message,
      errorAt: errorOrigin(error),
      missing: error.isMissing,
    });
  }
}

/** Adds the known state of live runs to the response, because a run may have started or ended since the request. */
function withLiveRuns(answer: RunInfo[], shown: RunInfo[]): RunInfo[] {
  const answered = new Set(answer.map((run) => run.run_id));
  // Runs that are neither in the response nor still running disappear from the list. The known
  // ones go first, so the response is merged onto them.
  const known = shown.filter((run) => answered.has(run.run_id) || run.status === 'running');
  return mergeActivityRuns([...known, ...answer]);
}

/**
 * Adds the runs that were missed during a disconnect above those shown. If the response doesn't reach back to the
 * shown runs, the list is reloaded instead.
 */
export async function catchUpActivity(agentId: string, filter: ActivityFilter | null): Promise<void> {
  const key = activityKey(agentId, filter);
  if (!getState().activity[key]) return loadActivity(agentId, false, filter);
  const generation = counters.loadGeneration;
  const answer = await getApi()!
    .listActivity(agentId, { limit: ACTIVITY_PAGE_SIZE, kind: filter ?? undefined })
    .catch(() => null);
  const page = getState().activity[key];
  if (!answer || !page || generation !== counters.loadGeneration) return;
  const shown = new Set(page.items.map((run) => run.run_id));
  // If 30 runs came back and none is shown yet, there may be a gap between them and the list. An
  // empty response is no gap.
  const missesSome = answer.length > 0 && !answer.some((run) => shown.has(run.run_id));
  const failed = page.error !== null && !page.hasMore;
  if (missesSome || failed) return loadActivity(agentId, false, filter);
  for (const run of answer) applyRunToActivity({ ...run, agent_id: run.agent_id ?? agentId });
}

/** Updates every loaded activity list that contains the run, or should contain it now. */
export function applyRunToActivity(run: RunInfo): void {
  const { activity, agents } = getState();
  const holds = (page: ActivityPage) => page.items.some((entry) => entry.run_id === run.run_id);
  // Updates may lack an agent id. It is then taken from the key of a list that holds the run, or
  // from the agent whose current run it is.
  const agentId =
    run.agent_id ||
    Object.entries(activity)
      .find(([, page]) => holds(page))?.[0]
      .split(':')[0] ||
    agents.find((agent) => agent.status.current_run_id === run.run_id)?.id;
  if (!agentId) return;
  const changed = FILTERS.flatMap((filter) => {
    const key = activityKey(agentId, filter);
    const page = activity[key];
    if (!page || page.missing || !(holds(page) || activityMatches(run, filter))) return [];
    // Filtering after the merge also removes runs that no longer fit, for example from the failed
    // list once the status has changed.
    const items = mergeActivityRuns([...page.items, run]).filter((entry) => activityMatches(entry, filter));
    return [[key, { ...page, items }] as const];
  });
  if (changed.length > 0) setState({ activity: { ...activity, ...Object.fromEntries(changed) } });
}
