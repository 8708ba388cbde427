/*
 * Lists the messages that carry the picked labels and filters them by the search text. The hook
 * loads them page by page for the labels alone; the search then runs over what has been loaded.
 * The early returns go from loading to failure to emptiness, and their order matters, because each
 * one relies on the cases before it being ruled out. Once there are entries, loading and errors
 * appear below the list instead of replacing it.
 */
import { translate } from '@/lib/texts/translate';
import { pickThreadLabels } from '@/store/inbox/labels';
import { AreaEmptyLine } from '@/ui/area/area-lines';
import { AreaRow } from '@/ui/area/area-row';
import { AreaEmptyState, AreaErrorBar, ErrorFull } from '@/ui/area/area-states';
import { LoadMore } from '@/ui/area/load-more';
import { errorMainText } from '@/ui/errors';
import { goToMessage } from '@/ui/go-to-message';
import { MessageAvatar } from './message-avatar';
import { MessageLine } from './message-line';
import { messageMatches, messageSnippet, type PlaceOf, threadTimeLabel } from './thread-words';
import { ThreadsSkeleton } from './threads-skeleton';
import { useLabeledMessages } from './use-labeled-messages';

const allThreads = () => pickThreadLabels([]);

interface LabeledMessagesProps {
  labels: string[];
  query: string;
  placeOf: PlaceOf;
}

/** Replaces the list of threads while labels are picked. Needs a new React `key` when labels were picked or edited. */
export function LabeledMessages({ labels, query, placeOf }: LabeledMessagesProps) {
  const { entries, loading, loaded, hasMore, error, load } = useLabeledMessages(labels);
  const names = labels.map((label) => translate('art.quoted', { label })).join(translate('art.or'));
  // Clears the picked labels. The empty state and the line at the end of the list both offer it.
  const back = { label: translate('art.allThreads'), onClick: allThreads };

  // A retry after a failed first load also lands here, so the skeleton takes the place of the
  // error while it runs.
  if (!loaded || (loading && entries.length === 0)) return <ThreadsSkeleton />;
  // The error fills the view only when there is nothing to show. If a later page fails, the loaded
  // messages stay and a bar below them offers the retry.
  if (error && entries.length === 0) {
    const text = translate('art.labeledFailed');
    return <ErrorFull text={text} detail={errorMainText(error)} cause={error} onRetry={load} />;
  }
  // Tests the unfiltered entries: no message has the labels at all, which needs another text than
  // a search without matches.
  if (entries.length === 0) {
    const text = translate('empty.threads.labeled', { labels: names });
    return <AreaEmptyState title={translate('empty.nohit')} text={text} primary={back} />;
  }
  const hits = entries.filter(({ message, channel }) => messageMatches(query, message, placeOf(channel)));
  // Without a match so far, render the list all the same: its end loads older messages.
  if (hits.length === 0 && !hasMore) {
    return <AreaEmptyState title={translate('empty.nohit')} text={translate('art.nohit', { q: query })} />;
  }
  // `ready` is off during a load and after an error, so reaching the end neither starts a second
  // request nor repeats a failed one; the error bar then calls `load`. The closing line with the
  // number of hits waits until there are no more pages, as the number could still grow before.
  return (
    <>
      <ul className="thr-list">
        {hits.map(({ message, channel }) => {
          const { id, thread_root_id: threadRootId, author, created_at } = message;
          return (
            <li key={id}>
              <AreaRow
                className="thr-row"
                label={`${placeOf(channel)}: ${author.name ?? ''}`}
                lead={<MessageAvatar message={message} size={22} />}
                title={
                  <MessageLine message={message} place={placeOf(channel)} inThread={Boolean(threadRootId)} />
                }
                sub={messageSnippet(message)}
                end={threadTimeLabel(created_at)}
                onOpen={() => void goToMessage({ channelId: channel.id, messageId: id, threadRootId })}
              />
            </li>
          );
        })}
      </ul>
      <LoadMore ready={hasMore && !loading && !error} onReach={load}>
        {loading && <ThreadsSkeleton rows={2} />}
      </LoadMore>
      {!hasMore && (
        <AreaEmptyLine action={back.label} onAction={back.onClick}>
          {translate('art.labeledMoreN', { n: hits.length, labels: names })}
          {' ·'}
        </AreaEmptyLine>
      )}
      {Boolean(error) && <AreaErrorBar onAction={load}>{translate('art.labeledFailed')}</AreaErrorBar>}
    </>
  );
}
