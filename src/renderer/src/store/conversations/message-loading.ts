/*
 * Fills a channel's message list in the store, either afresh from the newest or a given message,
 * or page by page at its older or newer end. Both paths take a `currentLoad` check and start an
 * `Arrivals` watch before the request, then read the list again and drop the response if the check
 * fails. `loadAnew` invalidates loads that began earlier, while `growList` doesn't, so its callers
 * return early when the list is already loading. Failures end in the list's state and aren't
 * thrown to the caller.
 */
import { errorOrigin, toApiError } from '@/lib/api/api-error';
import type { MessagePage } from '@/lib/api/start-paths';
import type { Message } from '@/lib/records/messages';
import { readerPlace } from '@/store/place/reader-place';
import { getState } from '../state';
import type { MessageList } from '../types';
import { Arrivals, currentLoad, invalidateLoads, mergeMessages, patchList } from './message-lists';
import { beginLoad, endLoad, loadAround, loadPage, oldestTime, PAGE_SIZE } from './message-pages';
import { settleLoaded } from './open-sends';

export const failureOf = (failure: unknown) => ({
  error: toApiError(failure).message,
  errorAt: errorOrigin(failure),
});

/**
 * Settled promises stay here until the channel's next tracked load, which does no harm because
 * `refreshMessages` waits for one only while the list is loading.
 */
const underWay = new Map<string, Promise<void>>();

/** `replace` discards the messages loaded earlier, because some may be outdated or missing. */
export function loadLatestMessages(channelId: string, replace = false): Promise<void> {
  return track(channelId, loadAnew(channelId, replace, null));
}

function track(channelId: string, load: Promise<void>): Promise<void> {
  underWay.set(channelId, load);
  return load;
}

/**
 * Reloads an outdated list around the message that the person is reading. If a load is already under way, its result is
 * shown first, although it may be outdated too.
 */
export async function refreshMessages(channelId: string): Promise<void> {
  if (getState().lists[channelId]?.loading) await underWay.get(channelId);
  // Read again after the wait. If two calls waited for the same load, the first has set `loading`
  // and cleared `stale` by now, so the second starts nothing.
  const list = getState().lists[channelId];
  if (list?.stale && !list.loading) await track(channelId, loadAnew(channelId, true, readerPlace(channelId)));
}

/** Loads the messages around `place`, or the newest ones if there is no such message. */
async function pageFor(channelId: string, place: string | null) {
  const around = place && (await loadAround(channelId, place, PAGE_SIZE).catch(unlessMissing));
  if (around) return around;
  const { items, more } = await loadPage(channelId, {});
  return { items, hasMore: more, hasNewer: false };
}

/**
 * Turns a 404 into null, so that `pageFor` falls back to the newest page. Other failures must
 * reach `loadAnew`, which then keeps the old items.
 */
function unlessMissing(failure: unknown): null {
  if (toApiError(failure).status === 404) return null;
  throw failure;
}

async function loadAnew(channelId: string, replace: boolean, place: string | null): Promise<void> {
  // Has to come before `currentLoad`, or this load would count itself as overtaken.
  invalidateLoads(channelId);
  const current = currentLoad(channelId);
  // Read before `beginLoad`, which clears `stale`. Merging the newest page into a list with
  // `hasNewer` would hide the gap between them.
  const old = getState().lists[channelId];
  const whole = replace || !old || old.hasNewer || old.stale;
  beginLoad(channelId);
  const arrivals = new Arrivals(channelId);
  try {
    const { items, hasMore, hasNewer } = await pageFor(channelId, place);
    if (!current()) return;
    const shown = getState().lists[channelId]?.items ?? [];
    const answer = whole ? items : mergeMessages(shown, items);
    // With `hasNewer`, live messages lie beyond the end of the page, so `extend` would put them
    // right after a gap.
    endLoad(channelId, {
      items: hasNewer ? arrivals.refresh(answer, shown) : arrivals.extend(answer, shown),
      hasMore,
      hasNewer,
    });
    settleLoaded(items);
  } catch (failure) {
    // After a failure, an outdated or empty list is marked as outdated, so that the next opening reloads it.
    const stale = (old?.stale || !old?.items.length) && { stale: true };
    if (current()) patchList('lists', channelId, { loading: false, ...stale, ...failureOf(failure) });
  } finally {
    arrivals.end();
  }
}

export const reloadChannelMessages = (channelId: string) => loadLatestMessages(channelId, true);

export async function loadOlderMessages(channelId: string): Promise<void> {
  const list = getState().lists[channelId];
  const before = list && oldestTime(list.items);
  if (!list || !before || list.loading || !list.hasMore) return;
  // The page comes first in the merge, so the versions already shown win.
  await growList(channelId, { before }, (shown, page) => ({
    items: mergeMessages(page.items, shown),
    hasMore: page.more,
  }));
}

export async function loadNewerMessages(channelId: string): Promise<void> {
  const list = getState().lists[channelId];
  const last = list?.items.at(-1);
  if (!list || !last || list.loading || !list.hasNewer) return;
  // While `hasNewer` is set, `insertMessage` leaves live messages out of the list. Once the last
  // page is there, `extend` adds them.
  await growList(channelId, { after: last.created_at }, (shown, page, arrivals) => {
    const items = mergeMessages(shown, page.items);
    return { items: page.more ? items : arrivals.extend(items, shown), hasNewer: page.more };
  });
  // The list may have been marked as outdated while it grew, and `growList` leaves that mark
  // alone.
  await refreshMessages(channelId);
}

type Page = Awaited<ReturnType<typeof loadPage>>;

async function growList(
  channelId: string,
  place: Pick<MessagePage, 'before' | 'after'>,
  grown: (shown: Message[], page: Page, arrivals: Arrivals) => Partial<MessageList>,
): Promise<void> {
  const current = currentLoad(channelId);
  patchList('lists', channelId, { loading: true });
  const arrivals = new Arrivals(channelId);
  try {
    const page = await loadPage(channelId, place);
    const shown = getState().lists[channelId]?.items;
    if (!current() || !shown) return;
    const fresh = { ...page, items: arrivals.refresh(page.items, shown) };
    patchList('lists', channelId, { ...grown(shown, fresh, arrivals), loading: false });
  } catch {
    // No error is stored, and `hasMore` and `hasNewer` keep their values, so the same page can be
    // requested again.
    if (current()) patchList('lists', channelId, { loading: false });
  } finally {
    arrivals.end();
  }
}
