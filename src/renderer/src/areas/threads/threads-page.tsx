/*
 * Builds the inbox page for threads: it keeps the tab, the search text and the state of the label
 * dialog, and chooses one body from the store's list. Picked labels replace the threads by
 * labelled messages. Otherwise the body is an error, a skeleton, an empty state or the threads
 * that match the search. The search covers loaded threads only, so the list stays mounted without
 * a match as long as older threads can still be fetched.
 */
import { useRef, useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { pickThreadLabels } from '@/store/inbox/labels';
import { loadThreadList, markInboxRead } from '@/store/inbox/thread-inbox';
import { useStore } from '@/store/state';
import { AreaHeader } from '@/ui/area/area-header';
import { AreaIconButton } from '@/ui/area/area-icon-button';
import { AreaEmptyState, ErrorFull } from '@/ui/area/area-states';
import { AreaTabs } from '@/ui/area/area-tabs';
import { AreaView } from '@/ui/area/area-view';
import { HoldRows } from '@/ui/area/hold-rows';
import { errorMainText } from '@/ui/errors';
import { useRowFocus } from '@/ui/row-focus';
import { useRequest } from '@/ui/use-request';
import { LabelBar } from './label-bar';
import { LabeledMessages } from './labeled-messages';
import { LabelsDialog } from './labels-dialog/labels-dialog';
import { RunErrorsPanel } from './run-errors-panel';
import { AllThreads, UnreadThreads } from './thread-list';
import { threadMatches } from './thread-words';
import { ThreadsSkeleton } from './threads-skeleton';
import { usePlaceOf } from './use-place-of';
import './texts';
import './threads.css';

type Tab = 'all' | 'unread';

function MarkAllRead() {
  // `busy` is null while no request runs; any other value shows the button as loading.
  const { busy, run } = useRequest('threads.markAllReadFailed');
  return (
    <AreaIconButton
      icon="checklist"
      label={translate('art.markAllRead')}
      loading={busy !== null}
      onClick={() => void run('mark', markInboxRead)}
    />
  );
}

export function ThreadsPage() {
  const list = useStore((state) => state.threadList);
  const placeOf = usePlaceOf();
  const [tab, setTab] = useState<Tab>('all');
  const [search, setSearch] = useState('');
  const [choosing, setChoosing] = useState(false);
  const body = useRef<HTMLDivElement>(null);
  const moveFocus = useRowFocus(body);

  const { items, loaded, loading, error, hasMore, total, labels, picked = [] } = list;
  // Brings the input into the form that `messageMatches` requires, for example ` Holz ` becomes
  // `holz`. The message for no match shows the trimmed input with its capitals instead.
  const query = search.trim().toLowerCase();
  const hits = items.filter((th) => threadMatches(query, th, placeOf));
  // Counts threads, not messages, and uses all loaded items, so a search doesn't change the number
  // on the tab.
  const unread = items.filter((th) => th.unread_count > 0).length;
  const labeled = picked.length > 0;
  const isEmpty = items.length === 0;
  // Covers the first load and also a retry: an empty list with an error that is being loaded again
  // shows the skeleton, not the old error.
  const waiting = isEmpty && (!loaded || (loading && error !== null));
  // Excludes `waiting`, so the two states never hold at once.
  const failed = isEmpty && error !== null && !waiting;
  const clearSearch = () => setSearch('');

  const content = () => {
    // Comes first because labelled messages are loaded separately. An error or an empty list of
    // threads must not hide them.
    if (labeled) {
      // `useLabeledMessages` loads its first page only on mounting, so other labels or a new
      // `labelsRev` must change the key to start afresh. Sorting makes the order of picking
      // irrelevant: B then A and A then B both give `0 A\nB` at revision 0. `toSorted` copies,
      // which leaves the store's array as it is.
      const key = `${list.labelsRev ?? 0} ${picked.toSorted().join('\n')}`;
      return <LabeledMessages key={key} labels={picked} query={query} placeOf={placeOf} />;
    }
    if (failed) {
      // `message` comes last, so it wins over a field of the same name in `errorAt`.
      const cause = { ...list.errorAt, message: error };
      return (
        <ErrorFull
          text={translate('art.loadFailed')}
          detail={errorMainText(cause)}
          cause={cause}
          onRetry={loadThreadList}
        />
      );
    }
    if (waiting) {
      return (
        <div className="thr-first">
          <ThreadsSkeleton />
        </div>
      );
    }
    // Failed runs can exist without any loaded thread, so their panel is rendered here too.
    if (isEmpty) {
      return (
        <>
          <RunErrorsPanel />
          <AreaEmptyState title={translate('empty.threads.title')} text={translate('empty.threads.text')} />
        </>
      );
    }
    // Nothing found is final only once there are no further pages. Until then an older thread may
    // still match.
    if (hits.length === 0 && !hasMore) {
      return (
        <AreaEmptyState
          title={translate('empty.nohit')}
          text={translate('art.nohit', { q: search.trim() })}
          primary={{ label: translate('ar.searchClear'), onClick: clearSearch }}
        />
      );
    }
    // Without a match so far, `AllThreads` is rendered, which loads older threads.
    if (tab === 'unread' && hits.length > 0) {
      return <UnreadThreads threads={hits} placeOf={placeOf} onShowAll={() => setTab('all')} />;
    }
    return <AllThreads threads={hits} placeOf={placeOf} searching={query !== ''} />;
  };

  // `labeled` counts too: picked labels keep the bar visible even if the store lists none, so the
  // choice can still be changed.
  const hasLabels = labeled || labels.length > 0;
  // The tabs disappear while labels are picked, since the labelled messages ignore `tab`.
  const filters = (wide: boolean) => (
    <>
      {!labeled && (
        <AreaTabs
          label={translate('art.tabs')}
          value={tab}
          onChange={setTab}
          items={[
            { id: 'all', label: translate('art.tab.all') },
            { id: 'unread', label: translate('art.tab.unread'), n: unread || undefined },
          ]}
        />
      )}
      {hasLabels && (
        <LabelBar labels={labels} picked={picked} wide={wide} onChoose={() => setChoosing(true)} />
      )}
    </>
  );

  // The header shows a count only if it is complete, so an error, further pages or picked labels
  // leave it out. The search field stays as long as it holds text, even over an empty list, so
  // that the text can be cleared.
  return (
    <AreaView label={translate('threads.title')}>
      {(wide) => (
        <>
          <AreaHeader
            title={translate('threads.title')}
            titleTip={translate('threads.lead')}
            count={isEmpty || error || hasMore || labeled ? undefined : hits.length}
            search={
              isEmpty && !search
                ? undefined
                : { value: search, onChange: setSearch, placeholder: translate('art.search') }
            }
            extra={(unread > 0 || total > 0) && <MarkAllRead />}
            parted={hasLabels}
            below={(labeled || !isEmpty) && filters(wide)}
          />
          {/* biome-ignore lint/a11y/noStaticElementInteractions: moves the focus between the rows in it */}
          <div ref={body} className="ar-body bw-scroll" onKeyDown={moveFocus}>
            {content()}
          </div>
          <HoldRows list={body} firstIds={[hits[0]?.root.id]} />
          {choosing && (
            <LabelsDialog
              picked={picked}
              onClose={() => setChoosing(false)}
              onApply={(labels) => {
                setChoosing(false);
                pickThreadLabels(labels);
              }}
            />
          )}
        </>
      )}
    </AreaView>
  );
}
