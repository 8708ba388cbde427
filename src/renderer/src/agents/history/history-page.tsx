/*
 * Shows an agent's runs by day, with filter tabs, a search and a button for older runs. The store
 * keeps one list for each agent and filter; changing the tab switches to that list and loads it,
 * while the search only narrows the runs already loaded. Opening the steps of a run leaves a note
 * of filter, search and run, from which the page restores itself when it is mounted again.
 */
import { SearchField } from 'bolm-ui/search-field';
import { useEffect, useMemo, useRef, useState } from 'react';
import { onPageEvent } from '@/lib/page-events';
import type { Agent } from '@/lib/records/agents';
import type { RunInfo } from '@/lib/records/runs';
import { type TextKey, translate } from '@/lib/texts/translate';
import { useTimeText } from '@/runs/clock';
import { type ActivityFilter, activityKey, catchUpActivity, loadActivity } from '@/store/agents/activity';
import { showRunInfo } from '@/store/agents/runs';
import { useStore } from '@/store/state';
import { AgentAvatar } from '@/ui/agent-avatar';
import { dayKey } from '@/ui/dates';
import { PaneAddRow, PaneEmpty, PaneGroup, PaneSection } from '@/ui/pane-rows';
import { useRowFocus } from '@/ui/row-focus';
import { SectionError } from '@/ui/section-states';
import { PaneTabs } from '@/ui/segmented-control';
import { AgentPaneScroll } from '../column/pane';
import { forgetHistoryPlace, historyPlace, rememberHistoryPlace } from './history-place';
import { groupByDay, matchesSearch } from './history-runs';
import { AgentRunRow } from './run-row';
import './texts';
import './history.css';

/**
 * 'all' exists only on this page. The store and the remembered place use null for it.
 */
type Filter = ActivityFilter | 'all';

const HISTORY_FILTERS: readonly { value: Filter; label: TextKey; empty: TextKey }[] = [
  { value: 'all', label: 'activity.filterAll', empty: 'ac.act.noneText' },
  { value: 'failed', label: 'activity.filterFailed', empty: 'activity.emptyFailed' },
  { value: 'modules', label: 'activity.filterModules', empty: 'activity.emptyModules' },
  { value: 'schedule', label: 'activity.filterSchedule', empty: 'activity.emptySchedule' },
];

/**
 * One shared array, so that `items` keeps its identity between renders while nothing is loaded and
 * the memo below isn't recomputed.
 */
const NO_RUNS: readonly RunInfo[] = [];

function NoRuns({ agent, filter }: { agent: Agent; filter: Filter }) {
  // Throws for a filter that has no row in HISTORY_FILTERS, so a new filter needs one there.
  const { empty } = HISTORY_FILTERS.find(({ value }) => value === filter)!;
  return (
    <PaneEmpty
      art={<AgentAvatar agentId={agent.id} size={40} state="sleeping" still />}
      title={translate(filter === 'all' ? 'ac.act.noneTitle' : 'ac.act.noneFiltered')}
    >
      {translate(empty, { name: agent.name })}
    </PaneEmpty>
  );
}

/** Lists the agent's runs, with what triggered them. */
export function AgentHistoryPage({ agent }: { agent: Agent }) {
  const { id, name } = agent;
  // Read once and kept in state, because the effect below clears the remembered place.
  const [back] = useState(() => historyPlace(id));
  // Cleared in an effect, not while rendering: React may render the page more than once before it
  // is mounted, and a second render would then find no place.
  useEffect(forgetHistoryPlace, []);
  const [filter, setFilter] = useState<Filter>(back?.filter ?? 'all');
  const [search, setSearch] = useState(back?.search ?? '');
  const [openId, setOpenId] = useState<string | null>(back?.runId ?? null);
  const kind = filter === 'all' ? null : filter;
  const page = useStore(({ activity }) => activity[activityKey(id, kind)]);
  // Without an entry in the store, the list counts as loading, so the first render doesn't claim
  // that there are no runs.
  const { items = NO_RUNS, loading = true, error = null, hasMore = false } = page ?? {};

  const isReturning = useRef(back !== null);
  useEffect(() => {
    // When the person returns to a run, keep the older runs that are loaded, as that run may be one of them.
    void (isReturning.current ? catchUpActivity(id, kind) : loadActivity(id, false, kind));
    // Only the first load after a return keeps the old list. A later change of filter loads
    // normally.
    isReturning.current = false;
    return onPageEvent('bolm-activity', () => void catchUpActivity(id, kind));
  }, [id, kind]);

  const steps = useRef<HTMLButtonElement>(null);
  // `back` never changes, so the focus moves only once, after mounting. If the remembered run
  // isn't in the list, the ref is empty and nothing happens.
  useEffect(() => {
    if (back) steps.current?.focus();
  }, [back]);

  // '  Order 3 ' becomes 'order 3'. Spaces alone give an empty query, which shows all loaded runs.
  const query = search.trim().toLocaleLowerCase();
  const found = useMemo(
    () => (query ? items.filter((run) => matchesSearch(run, query)) : items),
    [items, query],
  );
  // The result isn't used. The call is there for the new render when the day changes, as the
  // grouping by day depends on it.
  useTimeText(() => dayKey(Date.now()));
  const list = useRef<HTMLDivElement>(null);
  const moveFocus = useRowFocus(list);

  const openSteps = (run: RunInfo) => {
    // A run may come without an agent id; it then belongs to the agent of this page.
    showRunInfo({ ...run, agent_id: run.agent_id || id }, { fromCol: id });
    rememberHistoryPlace({ agentId: id, filter: kind, search, runId: run.run_id });
  };
  // With `more`, older runs are requested; without it, the list is loaded from the newest run, as
  // for a retry.
  const load = (more: boolean) => void loadActivity(id, more, kind);

  // Must stay below the hooks, which have to run in the same order on every render.
  if (page?.missing) {
    return (
      <AgentPaneScroll>
        <p className="ap-quiet">{translate('activity.missing')}</p>
      </AgentPaneScroll>
    );
  }
  // Counts the loaded runs, not the found ones, so that an empty history and a search without a
  // hit get different texts.
  const nothing = items.length === 0;
  // A failure replaces the list only if nothing is loaded. Otherwise the runs stay, with a note
  // below them, and the button for older runs serves as the retry. The search field also stays
  // while it holds text, so that it can be cleared even when the chosen filter has no runs.
  return (
    <AgentPaneScroll>
      <PaneTabs
        label={translate('activity.filter')}
        value={filter}
        onChange={setFilter}
        items={HISTORY_FILTERS.map(({ value, label }) => ({ id: value, label: translate(label) }))}
      />
      {(!nothing || search) && (
        <SearchField
          type="search"
          className="ap-find"
          value={search}
          onChange={setSearch}
          placeholder={translate('ac.act.search', { name })}
        />
      )}
      {/* biome-ignore lint/a11y/noStaticElementInteractions: the keys are those of the rows inside */}
      <div ref={list} onKeyDown={moveFocus}>
        {groupByDay(found).map(({ label, runs }) => (
          // The key is the day's oldest run, because newer ones may be added while the list is open.
          <PaneSection key={runs.at(-1)?.run_id} title={label}>
            <ol className="ap-runs">
              {runs.map((run) => (
                <AgentRunRow
                  key={run.run_id}
                  run={run}
                  open={run.run_id === openId}
                  stepsRef={run.run_id === openId ? steps : undefined}
                  onToggle={() => setOpenId(run.run_id === openId ? null : run.run_id)}
                  onSteps={() => openSteps(run)}
                />
              ))}
            </ol>
          </PaneSection>
        ))}
      </div>
      {nothing && loading && <p className="ap-quiet">{translate('loading')}</p>}
      {nothing && !loading && error && (
        <SectionError
          error={{ ...page?.errorAt, message: error }}
          title={translate('activity.loadFailed')}
          onRetry={() => load(false)}
        />
      )}
      {nothing && !loading && !error && <NoRuns agent={agent} filter={filter} />}
      {!nothing && found.length === 0 && (
        <PaneEmpty title={translate('ac.act.noHit', { q: search.trim() })}>
          {hasMore && translate('ac.act.noHitText')}
        </PaneEmpty>
      )}
      {!nothing && error && (
        <p className="ap-note" role="alert">
          {translate('ac.act.moreFailed')}
        </p>
      )}
      {!nothing && hasMore && (
        <PaneGroup>
          <PaneAddRow icon="chevronDown" disabled={loading} onClick={() => load(true)}>
            {translate('ac.act.more')}
          </PaneAddRow>
        </PaneGroup>
      )}
    </AgentPaneScroll>
  );
}
