/*
 * Renders threads that the caller has already filtered, either the unread ones or all of them
 * split into today and earlier. Both forms share the rows, the error bar and the loader at the end
 * of the list, which read their state from the store. Reaching the end requests more threads, but
 * not while a request is running or an error is set. In that case the error bar offers the next
 * attempt.
 */
import type { ThreadItem } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { threadTime } from '@/rules/thread-list';
import { useTimeText } from '@/runs/clock';
import { loadMoreThreads, loadThreadList } from '@/store/inbox/thread-inbox';
import { useStore } from '@/store/state';
import { AreaEmptyLine, AreaSectionHead } from '@/ui/area/area-lines';
import { AreaEmptyState, AreaErrorBar } from '@/ui/area/area-states';
import { LoadMore } from '@/ui/area/load-more';
import { dayKey } from '@/ui/dates';
import { RunErrorsPanel } from './run-errors-panel';
import { ThreadRow } from './thread-row';
import type { PlaceOf } from './thread-words';
import { ThreadsSkeleton } from './threads-skeleton';

interface RowsProps {
  threads: ThreadItem[];
  placeOf: PlaceOf;
}

function Rows({ threads, placeOf }: RowsProps) {
  const openId = useStore((state) => state.openThreadId);
  const failures = useStore((state) => state.runErrors.items);
  // Gathers the root ids once, so that each row needs only one lookup. A run without a root adds
  // `undefined`, which matches no thread id.
  const failed = new Set(failures.map((run) => run.root?.id));
  return (
    <ul className="thr-list">
      {threads.map((th) => (
        <ThreadRow
          key={th.root.id}
          th={th}
          place={placeOf(th.channel)}
          open={th.root.id === openId}
          failed={failed.has(th.root.id)}
        />
      ))}
    </ul>
  );
}

/** Loads further threads while the end of the list is visible. */
function Further({ wanted = true }: { wanted?: boolean }) {
  const { loading, hasMore, error } = useStore((state) => state.threadList);
  if (!wanted) return null;
  return (
    <LoadMore ready={hasMore && !loading && !error} onReach={loadMoreThreads}>
      {loading && hasMore && <ThreadsSkeleton rows={2} />}
    </LoadMore>
  );
}

/**
 * The action depends on how far the list got: with more pages to come it requests the next one,
 * otherwise it loads the list again.
 */
function LoadFailed() {
  const { hasMore, error } = useStore((state) => state.threadList);
  if (!error) return null;
  return (
    <AreaErrorBar onAction={() => void (hasMore ? loadMoreThreads() : loadThreadList())}>
      {translate('art.moreFailed')}
    </AreaErrorBar>
  );
}

export function UnreadThreads({ threads, placeOf, onShowAll }: RowsProps & { onShowAll: () => void }) {
  const { items, total, hasMore } = useStore((state) => state.threadList);
  const showAll = translate('art.showAll');
  const unread = threads.filter((th) => th.unread_count > 0);
  // Compares the total with the unread counts of all loaded threads, not just the given ones. With
  // a total of 5 and 3 counted so far, unread threads must still be on later pages, so loading
  // goes on. At 5 of 5 it stops, even if older read threads remain.
  const beyond = hasMore && total > items.reduce((sum, th) => sum + th.unread_count, 0);
  // While `beyond` is true, the normal view must be rendered even without rows, because it
  // contains the loader that fetches the missing threads.
  if (unread.length === 0 && !beyond) {
    return (
      <AreaEmptyState
        mood="idle"
        joy
        title={translate('empty.threads.read.title')}
        text={translate('empty.threads.read.text')}
        primary={{ label: showAll, onClick: onShowAll }}
      />
    );
  }
  return (
    <>
      <LoadFailed />
      {unread.length > 0 && <Rows threads={unread} placeOf={placeOf} />}
      <Further wanted={beyond} />
      <AreaSectionHead>{translate('art.read')}</AreaSectionHead>
      <AreaEmptyLine action={showAll} onAction={onShowAll}>
        {translate('art.readHint')}
      </AreaEmptyLine>
    </>
  );
}

/**
 * `searching` hides the panel of failed runs, which the query doesn't filter.
 */
export function AllThreads({ threads, placeOf, searching }: RowsProps & { searching: boolean }) {
  const now = useTimeText(() => dayKey(Date.now()));
  // A thread belongs to today if its time and the current time give the same day key, however many
  // hours have passed.
  const today = threads.filter((th) => dayKey(threadTime(th)) === now);
  // Takes the rest, so each thread lands in exactly one group, and both groups keep the order of
  // `threads`.
  const earlier = threads.filter((th) => !today.includes(th));
  return (
    <>
      <LoadFailed />
      {!searching && <RunErrorsPanel />}
      {today.length > 0 && (
        <>
          <AreaSectionHead>{translate('art.today')}</AreaSectionHead>
          <Rows threads={today} placeOf={placeOf} />
        </>
      )}
      {earlier.length > 0 && (
        <>
          <AreaSectionHead>{translate('art.earlier')}</AreaSectionHead>
          <Rows threads={earlier} placeOf={placeOf} />
        </>
      )}
      <Further />
    </>
  );
}
