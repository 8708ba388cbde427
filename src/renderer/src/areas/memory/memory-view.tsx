/*
 * Builds the memory page: a header with search, tabs and a switch between net and list, the
 * matching body, and the dialogs. Entries, errors and the mode come from the memory store, and the
 * selection is kept in the app's panel state, while tab, search text and open dialogs live in this
 * component. The graph is built from the full list, and tab and search only narrow what is shown
 * of it. Saving goes through a reload before the new entry is selected, because its id has to be
 * found in the fresh list.
 */
import { Segmented } from 'bolm-ui/segmented';
import { useEffect, useMemo, useState } from 'react';
import type { MemoryEntry } from '@/lib/records/memories';
import { translate } from '@/lib/texts/translate';
import { MEMORY_TYPES, normalizeMemoryType } from '@/rules/memories';
import { closeAreaPanel, openAreaPanel } from '@/store/panels';
import { getState, useStore } from '@/store/state';
import { AreaHeader } from '@/ui/area/area-header';
import { AreaEmptyState, AreaErrorBar, ErrorFull } from '@/ui/area/area-states';
import { AreaTabs } from '@/ui/area/area-tabs';
import { AreaView } from '@/ui/area/area-view';
import { useUndoToast } from '@/ui/area/use-undo-toast';
import { errorMainText } from '@/ui/errors';
import { MemoryDeleteDialog } from './memory-actions';
import { MemoryEditDialog } from './memory-edit-dialog';
import { type GraphNode, memoryNodeId } from './memory-graph';
import { MemoryList } from './memory-list';
import { MemoryLoading } from './memory-loading';
import {
  getMemoryState,
  reloadMemories,
  resetMemoryStore,
  setMemoryMode,
  useMemoryStore,
} from './memory-store';
import { NetStage } from './net-stage';
import { onMemoryNotice } from './notices';
import { isProposal, memoryMatchesQuery, memoryTypeLabel } from './records';
import { shownMemories, type MemoryTab as Tab } from './shown-memories';
import { useMemoryGraph } from './use-memory-graph';
import './memory.css';

/**
 * The panel state is one string. "memory:m:12" means that the node "m:12" is selected.
 */
const PANEL = 'memory:';
/** In a window of at least this width in pixels, even a narrow page has room for the tab with proposals. */
const WIDE_WINDOW = 1200;

const select = (nodeId: string | null) =>
  nodeId === null ? closeAreaPanel('memory') : openAreaPanel('memory', nodeId);

/**
 * The reset comes first: it clears the old list and error and detaches a running load, so the
 * reload starts a new one instead of queuing behind it.
 */
const retry = () => {
  resetMemoryStore();
  void reloadMemories();
};

/**
 * Null means closed, an empty object opens the dialog for a new entry, and an object with an entry
 * opens it for editing.
 */
type EditState = { entry?: MemoryEntry } | null;

export function MemoryView() {
  const { list, links, err, mode } = useMemoryStore();
  // The tab the person chose. It is kept even while it can't be shown, so the proposals tab comes
  // back when there are proposals again.
  const [chosenTab, setTab] = useState<Tab>('all');
  // The raw text, spaces included, for the input. Filtering uses the trimmed form below.
  const [typed, setTyped] = useState('');
  const [edit, setEdit] = useState<EditState>(null);
  const [deleting, setDeleting] = useState<MemoryEntry | null>(null);
  // Set after a save in the net and cleared by the net once the ring has started, so an entry is
  // highlighted once.
  const [pulse, setPulse] = useState<MemoryEntry | null>(null);
  const [toast, showToast] = useUndoToast();
  const inOrg = useStore((state) => state.contextOrgId !== null);
  // Returns null when no panel is open or the open one belongs to another area.
  const selectedId = useStore((state) =>
    state.areaPanel?.startsWith(PANEL) ? state.areaPanel.slice(PANEL.length) : null,
  );
  const view = useMemoryGraph(list, links);

  // Loads afresh on each visit. This works because useMemoryStore subscribes in a layout effect,
  // which has run by now; without a listener, the reload would do nothing.
  useEffect(retry, []);
  useEffect(() => onMemoryNotice((text) => showToast(text)), [showToast]);

  const entries = list ?? [];
  // Looks at the full list, not at the search result, so typing doesn't make the proposals tab
  // disappear.
  const hasProposals = entries.some(isProposal);
  // Without proposals, their tab isn't shown.
  const tab = chosenTab === 'proposals' && !hasProposals ? 'all' : chosenTab;
  const query = typed.trim();
  // Falls back to an empty array inside the callback, so that the dependency stays the stored
  // list. The "entries" array would be a new one on each render while the list is null.
  const shown = useMemo(() => shownMemories(list ?? [], tab, query), [list, tab, query]);
  // The function keeps its identity until the tab changes. NetStage sets its filter again whenever
  // it gets a new one.
  const shows = useMemo(
    () => (node: GraphNode) => {
      if (tab === 'all') return true;
      // Sources belong to no type, so they are shown just in the tab with everything.
      if (node.kind === 'hub') return false;
      return tab === 'proposals' ? isProposal(node.memory) : normalizeMemoryType(node.memory.type) === tab;
    },
    [tab],
  );

  // A failed load fills a missing list with an empty one, so the error has to be told apart from
  // having no memories. With entries left from before, a bar above them is enough.
  const failed = err !== null && entries.length === 0;
  const ready = list !== null && entries.length > 0;
  // Decides which number the header shows: the matches with a search or a narrower tab, otherwise
  // the number of memories.
  const filtered = query !== '' || tab !== 'all';
  const addNew = () => setEdit({});
  const add = { label: translate('memory.add'), onClick: addNew };

  // Runs on Enter in the search field. It takes the first match in graph order, which is the order
  // of the loaded list, and respects the tab. A blank search selects nothing.
  const selectFirst = () => {
    const first = view.graph.nodes.find(
      (node) => node.kind === 'memory' && shows(node) && memoryMatchesQuery(node.memory, query),
    );
    if (query && first) select(first.id);
  };

  const afterSave = async (name: string) => {
    setEdit(null);
    // Resolves when the store holds data at least as new as this call, so the saved entry is in it
    // unless the load failed.
    await reloadMemories();
    // Reads the store directly, as "list" here is still the one from the render before the save.
    // Proposals are skipped because one may carry the same name.
    const saved = getMemoryState().list?.find((entry) => entry.name === name && !isProposal(entry));
    // The person may have left the page in the meantime.
    if (!saved || !getState().memoryOpen) return;
    select(memoryNodeId(saved.id));
    // Only the net can highlight the entry. A net that is opened later shouldn't do so any more.
    if (getMemoryState().mode === 'net') setPulse(saved);
  };

  const empty = () => {
    // The search is checked first, so with both a search and a tab, the offer is to clear the
    // search and not to change the tab.
    if (query)
      return (
        <AreaEmptyState
          mood="waiting"
          title={translate('empty.nohit')}
          text={translate('armem.nohit', { q: query })}
          primary={{ label: translate('ar.searchClear'), onClick: () => setTyped('') }}
          secondary={add}
        />
      );
    return (
      <AreaEmptyState
        mood="waiting"
        title={translate('empty.memory.type.title', { type: memoryTypeLabel(tab) })}
        text={translate('empty.memory.type.text')}
        primary={{ label: translate('armem.showAll'), onClick: () => setTab('all') }}
      />
    );
  };

  // The order of the checks matters: a failed first load leaves an empty list, which would
  // otherwise look like a person without memories.
  const body = (wide: boolean) => {
    if (failed)
      return (
        <ErrorFull
          text={translate('armem.loadFailed')}
          detail={errorMainText(err)}
          cause={err}
          onRetry={retry}
        />
      );
    if (list === null) return <MemoryLoading />;
    if (entries.length === 0)
      return (
        <AreaEmptyState
          title={translate('empty.memory.title')}
          text={translate('empty.memory.text')}
          primary={add}
        />
      );
    // In the net, a search needs a match among the memories.
    const onlyProposals = (mode === 'list' || !query) && tab === 'all' && shown.proposals.length > 0;
    // If a search finds one proposal and no memory, the list still shows the proposal, while the
    // net shows the empty state.
    if (shown.count === 0 && !onlyProposals) return empty();
    return (
      <>
        {err !== null && (
          <AreaErrorBar onAction={() => void reloadMemories()}>{translate('armem.loadFailed')}</AreaErrorBar>
        )}
        {mode === 'net' ? (
          <NetStage
            view={view}
            total={entries.length}
            selectedId={selectedId}
            onSelect={select}
            shows={shows}
            query={query}
            compact={!wide}
            pulse={pulse}
            onPulsed={() => setPulse(null)}
          />
        ) : (
          <MemoryList
            memories={shown.memories}
            proposals={shown.proposals}
            view={view}
            selectedId={selectedId}
            onSelect={select}
            onShowInNet={(id) => {
              // Both steps are needed: the selection picks the node, and the mode brings up the
              // net that shows it.
              select(id);
              setMemoryMode('net');
            }}
            onEdit={(entry) => setEdit({ entry })}
            onDelete={setDeleting}
          />
        )}
      </>
    );
  };

  // The proposals tab needs proposals and room: a wide page, or a window of at least 1200 pixels.
  // At 1199, a narrow page goes without it.
  const tabs = (wide: boolean) => [
    { id: 'all' as Tab, label: translate('armem.all') },
    ...MEMORY_TYPES.map((type) => ({
      id: type as Tab,
      label: memoryTypeLabel(type),
      n: shown.countOf(type),
    })),
    ...(hasProposals && (wide || innerWidth >= WIDE_WINDOW)
      ? [{ id: 'proposals' as Tab, label: translate('armem.proposals'), n: shown.proposalCount, split: true }]
      : []),
  ];
  return (
    <AreaView label={translate('memory.title')} className="mem-view">
      {(wide) => (
        <>
          <AreaHeader
            title={translate('memory.title')}
            titleTip={translate(inOrg ? 'memory.net.leadOrg' : 'memory.net.leadPersonal')}
            count={ready ? (filtered ? shown.count : shown.memoryCount) : undefined}
            search={
              entries.length > 0 || query
                ? {
                    value: typed,
                    placeholder: translate('memory.search'),
                    onChange: setTyped,
                    onEnter: selectFirst,
                  }
                : undefined
            }
            extra={
              ready && (
                <Segmented
                  size="sm"
                  label={translate('armem.view')}
                  value={mode}
                  onChange={setMemoryMode}
                  options={[
                    { value: 'net', label: translate('armem.net') },
                    { value: 'list', label: translate('armem.list') },
                  ]}
                />
              )
            }
            plus={add}
            below={
              ready && (
                <AreaTabs label={translate('armem.types')} items={tabs(wide)} value={tab} onChange={setTab} />
              )
            }
          />
          {body(wide)}
          {edit && <MemoryEditDialog entry={edit.entry} onClose={() => setEdit(null)} onSaved={afterSave} />}
          {deleting && (
            <MemoryDeleteDialog
              entry={deleting}
              onClose={() => setDeleting(null)}
              onDone={() => {
                // Closes the panel if it shows the deleted entry. A panel of another entry stays
                // open.
                if (selectedId === memoryNodeId(deleting.id)) select(null);
              }}
            />
          )}
          {toast}
        </>
      )}
    </AreaView>
  );
}
