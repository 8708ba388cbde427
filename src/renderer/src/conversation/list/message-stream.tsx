/*
 * Turns a list of messages into the rows on screen and tracks which folds are open. The items are
 * first cut to their tail, then `buildFolds` groups runs of updates, and `streamRows` makes the
 * day, fold and message rows from that. These steps are memoized and build on each other, so an
 * input that changes identity without need makes the later ones run again. Pending sends are
 * rendered after the rows. A jump to a message inside a closed fold opens that fold during
 * rendering.
 */
import { serviceNow } from '@shared/service-clock';
import { AvatarStack } from 'bolm-ui/avatar';
import { FoldRow } from 'bolm-ui/chat/fold-row';
import { TextLine } from 'bolm-ui/chat/line';
import { useMemo, useRef, useState } from 'react';
import type { Channel, Message } from '@/lib/records/messages';
import { useTimeText } from '@/runs/clock';
import { useStore } from '@/store/state';
import type { PendingSend } from '@/store/types';
import { hiddenScheduleEchoes } from '@/triggers/schedule-notes';
import { AgentAvatar } from '@/ui/agent-avatar';
import { formatDayHeading } from '@/ui/dates';
import { type KnownAgents, useKnownAgents } from '@/ui/known-agents';
import { isAgentPairDm } from '@/ui/people';
import { KeepPlace } from '../scrolling/keep-place';
import { useTail } from '../scrolling/use-tail';
import { questionsAnsweredInChat } from './answered-questions';
import { FoldLabel } from './fold-label';
import { buildFolds, type Fold } from './folds';
import { MessageRow } from './message-row';
import { PendingMessage } from './pending-message';
import { streamRows } from './stream-rows';
import { useAnnounceNewMessages } from './use-announce-new-messages';
import { ListEdge, useRowKeys } from './use-row-keys';
import { useVisiblePeriods } from './use-visible-periods';
import './message-stream.css';
import '../events/event-rows.css';

/**
 * Shared as the initial state, so it must not be changed: `toggle` copies the set first.
 */
const NOTHING_OPEN: ReadonlySet<string> = new Set();
const MOST_AVATARS = 4;

const holds = (fold: Fold, messageId: string | null) =>
  messageId !== null && fold.hidden.some((message) => message.id === messageId);

function DayLine({ at }: { at: string }) {
  return (
    <div className="msg-day">
      <TextLine>{useTimeText(() => formatDayHeading(at))}</TextLine>
    </div>
  );
}

interface FoldedProps {
  fold: Fold;
  open: boolean;
  onToggle: () => void;
  agents: KnownAgents;
  channel: Channel;
  openedAt: number;
}

/**
 * Its rows are never in a thread, because `buildFolds` makes folds only in the `channel` mode, and
 * a thread has a mode of its own.
 */
const Folded = ({ fold, open, onToggle, agents, channel, openedAt }: FoldedProps) => (
  <FoldRow
    className="msg-fold"
    open={open}
    onToggle={onToggle}
    label={<FoldLabel fold={fold} agents={agents} />}
    avatars={
      <AvatarStack>
        {fold.agentIds.slice(0, MOST_AVATARS).map((id) => (
          <AgentAvatar key={id} agentId={id} size={18} still />
        ))}
      </AvatarStack>
    }
  >
    {fold.hidden.map((message) => (
      <MessageRow
        key={message.id}
        message={message}
        channel={channel}
        inThread={false}
        openedAt={openedAt}
        last
        foot
        small
      />
    ))}
  </FoldRow>
);

/** Keeps the channel object while only its unread count changes: a new object would re-render all rows. */
function useSteadyChannel(channel: Channel): Channel {
  // The returned object can be older than the latest one, so its remaining fields may be out of
  // date. A field that rows start to use has to join the dependencies.
  const { id, kind, name, members } = channel;
  // biome-ignore lint/correctness/useExhaustiveDependencies: rows don't show the other fields
  return useMemo(() => channel, [id, kind, name, members]);
}

/** Returns the agent on the right in a conversation between two agents. It stays there when older messages load. */
function useRightAgent(channel: Channel, items: readonly Message[]): string | null {
  const [right, setRight] = useState<string | null>(null);
  if (!isAgentPairDm(channel) || channel.members.length !== 2) return null;
  if (right) return right;
  const first = items.find(({ author }) => author.type === 'agent' && author.id)?.author.id;
  // Setting state during rendering makes React render again at once, and the check above then
  // returns the stored agent. Older messages with another first author no longer matter after
  // that.
  if (first) setRight(first);
  // Until an agent has written, the first member stands in. It isn't stored, so the first message
  // can still decide.
  return first ?? channel.members[0]!.id;
}

interface MessageStreamProps {
  channel: Channel;
  /** Oldest first. */
  items: readonly Message[];
  /** Later messages that another list shows: they may answer questions in this one. */
  followedBy?: readonly Message[];
  pending: readonly PendingSend[];
  inThread?: boolean;
  showDays?: boolean;
  /** Keeps the reader's place when rows are added or removed. */
  hold?: (list?: Element) => void;
}

/** Shows the messages of a channel or thread: in groups, by days, with long runs of updates folded. */
export function MessageStream(props: MessageStreamProps) {
  const { items, followedBy, pending, inThread = false, showDays = true, hold } = props;
  const channel = useSteadyChannel(props.channel);
  const agents = useKnownAgents();
  const userId = useStore((state) => state.profile?.user.id);
  const focusId = useStore((state) => (inThread ? state.focusReply : state.focusMessage)?.messageId ?? null);
  // `Date.now` is passed as a function, so the time is taken once on mounting and stays the same
  // for all rows.
  const [openedAt] = useState(Date.now);
  const watched = useVisiblePeriods();
  const [open, setOpen] = useState(NOTHING_OPEN);
  const list = useRef<HTMLDivElement>(null);
  const top = useRef<HTMLSpanElement>(null);

  // `from` is the number of oldest items left out: with 3 of 10, the rows begin at `items[3]`.
  const from = useTail(items, focusId, top);
  const shown = useMemo(() => (from > 0 ? items.slice(from) : items), [items, from]);
  const mode = inThread ? 'thread' : channel.kind;
  const entries = useMemo(
    () => buildFolds(shown, { mode, open, watched, myId: userId }),
    [shown, mode, open, watched, userId],
  );
  const rightAgent = useRightAgent(channel, items);
  const echoes = useMemo(() => hiddenScheduleEchoes(shown), [shown]);
  // The later messages go last because the check reads in order of time: a message can answer only
  // questions that came before it.
  const answered = useMemo(
    () => questionsAnsweredInChat(followedBy ? [...shown, ...followedBy] : shown, userId),
    [shown, followedBy, userId],
  );
  // The rows depend on whether anything is pending, not on how much: a second pending message
  // neither rebuilds them nor moves `pendingAt`.
  const hasPending = pending.length > 0;
  const rows = useMemo(() => {
    const pendingAt = hasPending ? new Date(serviceNow()).toISOString() : null;
    return streamRows(entries, { userId, rightAgent, showDays, pendingAt });
  }, [entries, userId, rightAgent, showDays, hasPending]);
  const toggle = ({ hidden }: Fold) =>
    setOpen((last) => {
      const next = new Set(last);
      // Deletes every hidden id, as the fold may have been opened under a message that isn't its
      // first now. With `m3` in the set and `m1` to `m4` hidden, one id is deleted and the fold
      // closes. If none is deleted, `m1` is added and it opens.
      const wasOpen = hidden.filter(({ id }) => next.delete(id)).length > 0;
      return wasOpen ? next : next.add(hidden[0]!.id);
    });

  // Opens the fold that contains the target of a jump. It does so during rendering, so that the jump finds the
  // message's row right afterwards.
  const folded = entries.find((entry) => 'fold' in entry && !entry.open && holds(entry.fold, focusId));
  // Only a closed fold gets here, so toggling opens it. The next render finds it open and doesn't
  // toggle again.
  if (folded && 'fold' in folded) toggle(folded.fold);

  // Whether authors are shown below their messages. In a direct message with the person, this isn't needed.
  const foot = channel.kind === 'channel' || isAgentPairDm(channel);
  const keys = useRowKeys(list);
  useAnnounceNewMessages(items, openedAt);
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the arrow keys move between messages
    <div ref={list} className="msg-stream" onKeyDown={keys.onKeyDown} onFocus={keys.onFocus}>
      {hold && <KeepPlace list={list} firstId={shown[0]?.id} hold={hold} />}
      <span ref={top} />
      <ListEdge onFocus={keys.onEdge} />
      {rows.map((row) => {
        if (row.kind === 'day') {
          return <DayLine key={`day-${row.at}`} at={row.at} />;
        }
        if (row.kind === 'fold') {
          return (
            <Folded
              key={row.fold.id}
              fold={row.fold}
              open={row.open}
              onToggle={() => toggle(row.fold)}
              agents={agents}
              channel={channel}
              openedAt={openedAt}
            />
          );
        }
        // Only the flags are left to pass on. They are spread last, so a flag from `streamRows`
        // wins over a prop of the same name.
        const { message, kind: _kind, ...flags } = row;
        return (
          <MessageRow
            key={message.id}
            message={message}
            channel={channel}
            inThread={inThread}
            openedAt={openedAt}
            foot={foot}
            hideTrigger={echoes.has(message.id)}
            answeredInChat={answered.has(message.id)}
            {...flags}
          />
        );
      })}
      {pending.map((entry, i) => (
        <PendingMessage key={entry.tempId} p={entry} last={i === pending.length - 1} />
      ))}
      <ListEdge onFocus={keys.onEdge} />
    </div>
  );
}
