/*
 * Picks the presentation for one message and keeps a row that fails to render from taking the list
 * down. `MessageRow` wraps the message in an error boundary, and inside it `RowContent` asks
 * `messageKind` for the kind. Kinds in the `TILES` table get a shared tile frame around a card of
 * their own, and the others go through a switch that ends in the normal message. A new tile kind
 * therefore needs an entry in the table but no case in the switch.
 */
import { ErrorBox } from 'bolm-ui/tools/error-box';
import { memo } from 'react';
import type { Message } from '@/lib/records/messages';
import type { TextKey } from '@/lib/texts/catalog';
import { translate } from '@/lib/texts/translate';
import { formatClock } from '@/ui/dates';
import { ErrorBoundary } from '@/ui/error-boundary';
import { errorBoxLabels } from '@/ui/tool-labels';
import { DeletedMessageMark } from '../body/deleted-marks';
import { MessageText } from '../body/message-text';
import { BotCard } from '../events/bot-card';
import { ContextNote } from '../events/context-note';
import { contextAgentIds } from '../events/context-notes';
import { EventTile } from '../events/event-tile';
import { InstructionChangesCard } from '../events/instruction-changes';
import { InterruptedRunLine } from '../events/interrupted-run-line';
import { MembershipLine } from '../events/membership-line';
import { OsApprovalCard } from '../events/os-approval-card';
import { ScheduleCreatedCard } from '../events/schedule-created-card';
import { ScheduleNote } from '../events/schedule-note';
import { SystemLine } from '../events/system-line';
import { TopicCard } from '../events/topic-card';
import type { MessageRowProps } from '../message/message-row-props';
import { NormalMessage } from '../message/normal-message';
import { Replies } from '../message/replies';
import { type MessageKind, messageKind } from './message-kind';

interface Tile {
  /**
   * A function where the icon depends on the message, as for `context`.
   */
  icon: string | ((message: Message) => string);
  /** The text key of the tile's name. */
  name: TextKey;
  /**
   * May return anything, since it reads meta: `TileRow` passes strings on and turns the rest into
   * null.
   */
  agentId?: (message: Message) => unknown;
  Card: (props: MessageRowProps) => React.ReactNode;
}

/**
 * `messageKind` has checked this field for approvals, topics, instructions and created schedules,
 * but not for `run_interrupted` and `reminder_set`, where it can be missing.
 */
const ofMeta = ({ meta }: Message) => meta?.agent_id;
/**
 * Holds the exceptions only: `context_reset` has no entry and falls back to `refresh`.
 */
const CONTEXT_ICONS: Record<string, string> = { context_compacted: 'history', context_overflow: 'alert' };

/**
 * Names an agent only if the note concerns exactly one: the ids `['a-1']` give `a-1`, while two
 * ids or none give null, and the tile then gets no agent.
 */
function contextAgent(message: Message): unknown {
  const ids = contextAgentIds(message);
  return ids.length === 1 ? ids[0] : null;
}

/** The kinds that are shown as a card in a tile. */
const TILES: Partial<Record<MessageKind, Tile>> = {
  context: {
    icon: ({ meta }) => CONTEXT_ICONS[String(meta?.kind)] ?? 'refresh',
    name: 'bot.memory',
    agentId: contextAgent,
    Card: ContextNote,
  },
  run_interrupted: { icon: 'refresh', name: 'bot.runs', agentId: ofMeta, Card: InterruptedRunLine },
  os_approval: { icon: 'shield', name: 'bot.computer', agentId: ofMeta, Card: OsApprovalCard },
  topic: { icon: 'memory', name: 'bot.memory', agentId: ofMeta, Card: TopicCard },
  instructions: {
    icon: 'sparkle',
    name: 'bot.instructions',
    agentId: ofMeta,
    // A group puts several changes into one card. Without a group, the card gets just this
    // message.
    Card: ({ message, instrGroup }) => <InstructionChangesCard items={instrGroup ?? [message]} />,
  },
  schedule_created: {
    icon: 'clock',
    name: 'run.source.schedule',
    agentId: ofMeta,
    Card: ScheduleCreatedCard,
  },
  reminder_set: {
    icon: 'clock',
    name: 'trigger.reminder',
    agentId: ofMeta,
    Card: ({ message }) => (
      <BotCard line={<MessageText message={message} />} title={translate('trigger.reminder')} />
    ),
  },
};

/**
 * Takes `tile` out of the props, so the card gets plain `MessageRowProps`.
 */
function TileRow({ tile, ...props }: MessageRowProps & { tile: Tile }) {
  const { message } = props;
  const { icon, name, agentId, Card } = tile;
  const id = agentId?.(message);
  return (
    <EventTile
      message={message}
      icon={typeof icon === 'string' ? icon : icon(message)}
      name={translate(name)}
      waiting={message.meta?.kind === 'context_overflow'}
      agentId={typeof id === 'string' ? id : null}
    >
      <Card {...props} />
    </EventTile>
  );
}

/** Shows one message of any kind. If that fails, a line says so, and the other messages stay. */
export const MessageRow = memo((props: MessageRowProps) => (
  <ErrorBoundary
    resetKey={props.message}
    fallback={() => (
      <SystemLine id={props.message.id} icon="alert">
        {translate('chat.unshowable')}
      </SystemLine>
    )}
  >
    <RowContent {...props} />
  </ErrorBoundary>
));

/**
 * Has to be a component of its own below the boundary: an error boundary catches only what is
 * thrown beneath it, so a failure of `messageKind` in `MessageRow` itself would escape.
 */
function RowContent(props: MessageRowProps) {
  const { message, inThread } = props;
  const kind = messageKind(message);
  const tile = TILES[kind];
  // Returns before the switch, so tile kinds never reach it and its default is left with `normal`.
  if (tile) return <TileRow {...props} tile={tile} />;
  const clock = formatClock(message.created_at);
  switch (kind) {
    case 'hidden':
      return null;
    case 'deleted':
      return (
        <div id={`msg-${message.id}`} className="msg msg-tombstone">
          <DeletedMessageMark m={message} />
          {!inThread && <Replies message={message} />}
        </div>
      );
    case 'membership':
      return <MembershipLine message={message} channel={props.channel} />;
    case 'not_woken':
      return (
        <SystemLine id={message.id} icon="at" title={clock}>
          {message.content}
        </SystemLine>
      );
    case 'error':
      return (
        <div id={`msg-${message.id}`} className="msg msg-error" title={clock}>
          <ErrorBox variant="line" error={message.content} labels={errorBoxLabels()} />
        </div>
      );
    case 'schedule':
    case 'reminder':
      return <ScheduleNote {...props} kind={kind} />;
    default:
      return <NormalMessage {...props} />;
  }
}
