/*
 * Turns loaded messages and threads into rows for the search palette. A message or thread is
 * matched on its plain text and topic label, then mapped to a SearchResult whose title is a
 * snippet around the query. The row's visible fields are computed at once, while `run` and
 * `preview` are closures over the matched record that do their work only when called. Names and
 * places come from the SearchNames passed in, and the small components here draw the authors and
 * the message excerpts of the previews.
 */
import { plainTextOf } from '@/lib/plain-text';
import type { Channel, Message, ThreadItem } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { isDeletedMessage } from '@/rules/message-rules';
import { jumpToMessage } from '@/store/conversations/jump-to-message';
import type { MessageList } from '@/store/types';
import { AgentAvatar } from '@/ui/agent-avatar';
import { dayKey, formatClock, formatDayHeading, formatDayMonth } from '@/ui/dates';
import { HumanAvatar } from '@/ui/human-avatar';
import { HighlightedText } from './highlighted-text';
import type { SearchResult } from './search-groups';
import type { SearchNames } from './search-names';
import { matchesAllWords, snippetAround } from './search-text';

/**
 * Shows the clock time for today and the day and month for any other date. A missing time gives an
 * empty string, which `joined` then drops.
 */
const searchStamp = (time: string | null | undefined): string => {
  if (!time) return '';
  return dayKey(time) === dayKey(Date.now()) ? formatClock(time) : formatDayMonth(time);
};

export const searchDateTime = (time: string | null | undefined) =>
  time ? `${formatDayHeading(time)}, ${formatClock(time)}` : '';

/**
 * Drops null, undefined and empty parts before joining, so a missing topic label leaves no stray
 * separator: 'a', '' and 'b' give "a · b".
 */
export const joined = (...parts: (string | null | undefined)[]) => parts.filter(Boolean).join(' · ');
/**
 * Deleted messages, system messages and messages with empty content are neither matched nor shown
 * as context around a hit.
 */
const isFindable = (message: Message) =>
  !isDeletedMessage(message) && message.author.type !== 'system' && message.content !== '';

/**
 * For a person, the name carried by the message comes before the looked-up one.
 */
const Author = ({ message, names, size }: { message: Message; names: SearchNames; size: number }) =>
  message.author.type === 'agent' ? (
    <AgentAvatar agentId={message.author.id} size={size} still />
  ) : (
    <HumanAvatar
      human={names.human(message.author.id)}
      name={message.author.name ?? names.author(message)}
      size={size}
    />
  );

/**
 * Renders nothing when there is no neighbour or the neighbour isn't findable, so callers may pass
 * an out-of-range list entry without checking.
 */
const ContextLine = ({ message, names }: { message: Message | undefined; names: SearchNames }) =>
  message && isFindable(message) ? (
    <p className="pal-context">
      <b>{names.author(message)}</b> · {snippetAround(plainTextOf(message), '', 140)}
    </p>
  ) : null;

interface HitBlockProps {
  message: Message;
  query: string;
  names: SearchNames;
}

const HitBlock = ({ message, query, names }: HitBlockProps) => (
  <div className="pal-hit">
    <p>
      <Author message={message} names={names} size={18} />
      <b>{names.author(message)}</b>
    </p>
    <p>
      <HighlightedText text={snippetAround(plainTextOf(message), query, 260, 80)} query={query} />
    </p>
  </div>
);

/**
 * The thread check comes first, so a reply inside a direct message is labelled as a thread along
 * with its conversation. Only a message outside a thread gets the general direct-message label,
 * which doesn't say who the partner is.
 */
function messagePlace(message: Message, channel: Channel | undefined, names: SearchNames): string {
  if (message.thread_root_id) return translate('ars.inThread', { place: names.place(channel) });
  return channel?.kind === 'dm' ? translate('ars.dm') : names.place(channel);
}

type Lists = Readonly<Record<string, MessageList>>;

/** Searches the loaded messages. Lists each match once, newest first. */
export function searchMessages(
  query: string,
  channels: ReadonlyMap<string, Channel>,
  lists: readonly Lists[],
  names: SearchNames,
): SearchResult[] {
  // Keyed by message id because the same message can be in several lists. The first list with a
  // match wins, so the order of `lists` decides whose neighbours the preview shows.
  const found = new Map<string, { message: Message; list: Message[] }>();
  for (const { items } of lists.flatMap((each) => Object.values(each))) {
    for (const message of items) {
      if (found.has(message.id) || !isFindable(message)) continue;
      if (matchesAllWords(query, plainTextOf(message), message.meta?.topic_label))
        found.set(message.id, { message, list: items });
    }
  }
  // The timestamps are compared as plain strings, so they must share a format that sorts in time
  // order.
  const newestFirst = [...found.values()].sort((a, b) =>
    a.message.created_at < b.message.created_at ? 1 : -1,
  );
  return newestFirst.map(({ message, list }) => {
    const channel = channels.get(message.channel_id);
    const place = messagePlace(message, channel, names);
    const { id, channel_id: channelId, thread_root_id: threadRootId } = message;
    return {
      id: `m-${id}`,
      group: 'messages',
      lead: <Author message={message} names={names} size={20} />,
      title: snippetAround(plainTextOf(message), query, 72, 24),
      sub: joined(names.author(message), place, message.meta?.topic_label),
      end: searchStamp(message.created_at),
      run: () => void jumpToMessage({ channelId, messageId: id, threadRootId }),
      preview: () => {
        // `message` was taken from this same array, so the search by identity finds it as long as
        // it is still there.
        const at = list.indexOf(message);
        // The root is known only if it is in the same list as the reply. Otherwise the preview's
        // title falls back to the name of the conversation.
        const root = threadRootId ? list.find((each) => each.id === threadRootId) : undefined;
        // For the first message this reads index -1, which is undefined, and no context line is
        // drawn. When the message before is the root, the body leaves it out because the title
        // already shows it.
        const before = list[at - 1];
        // The place of a plain direct message is only the general label, so the partner is added
        // here. Replies already have the conversation in their place text.
        const partner = !threadRootId && channel?.kind === 'dm' ? names.place(channel) : null;
        return {
          icon: threadRootId ? 'thread' : 'hash',
          kind: joined(place, partner, searchDateTime(message.created_at)),
          title: root ? snippetAround(plainTextOf(root), '', 90) : names.place(channel),
          body: (
            <>
              {before !== root && <ContextLine message={before} names={names} />}
              <HitBlock message={message} query={query} names={names} />
              <ContextLine message={list[at + 1]} names={names} />
            </>
          ),
          open: translate(threadRootId ? 'ars.openThread' : 'ars.openChannel'),
        };
      },
    };
  });
}

const repliesText = (n: number) => translate('ars.repliesN', { n });

/**
 * Keeps the order of `threads` and, unlike the message search, doesn't sort.
 */
export function searchThreads(
  query: string,
  threads: readonly ThreadItem[],
  channels: ReadonlyMap<string, Channel>,
  names: SearchNames,
): SearchResult[] {
  // The last reply counts too, so a thread can be found by words that its root doesn't contain.
  // Its row still shows the root's text, and the reply appears as context in the preview. The
  // words may also be spread over these texts, since they are all passed to one check.
  const matches = ({ root, last_reply: last, channel }: ThreadItem) =>
    matchesAllWords(
      query,
      plainTextOf(root),
      root.meta?.topic_label,
      last && plainTextOf(last),
      last?.meta?.topic_label,
      channel.name,
    );
  return threads.filter(matches).map(({ root, last_reply: last, last_reply_at, reply_count, channel }) => {
    // A channel that isn't in the map falls back to the name stored with the thread, written with
    // a leading #.
    const place = names.place(channels.get(channel.id)) || `#${channel.name ?? ''}`;
    const replies = repliesText(reply_count);
    return {
      id: `t-${root.id}`,
      group: 'threads',
      lead: <Author message={root} names={names} size={20} />,
      title: snippetAround(plainTextOf(root), query, 72, 24),
      sub: joined(place, replies, root.meta?.topic_label),
      end: translate('ars.thread'),
      run: () => void jumpToMessage({ channelId: channel.id, messageId: root.id, withThread: true }),
      preview: () => ({
        icon: 'thread',
        kind: joined(translate('ars.inThread', { place }), searchDateTime(last_reply_at)),
        title: <HighlightedText text={snippetAround(plainTextOf(root), query, 90)} query={query} />,
        body: (
          <>
            <HitBlock message={root} query={query} names={names} />
            {last && last.id !== root.id && <ContextLine message={last} names={names} />}
            <p className="pal-note">{replies}</p>
          </>
        ),
        open: translate('ars.openThread'),
      }),
    };
  });
}

/** Returns the author, text and time of a channel's last loaded message. */
export function lastMessageText(list: MessageList | undefined, names: SearchNames): string | null {
  // Walks from the end of the list and skips thread replies, so a busy thread doesn't hide the
  // last message of the channel itself. The result is null if the list is missing or has no such
  // message.
  const last = list?.items.findLast((message) => !message.thread_root_id && isFindable(message));
  if (!last) return null;
  const text = translate('ars.lastMsg', {
    who: names.author(last),
    text: snippetAround(plainTextOf(last), '', 70),
  });
  return joined(text, searchStamp(last.created_at));
}
