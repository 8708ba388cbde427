/*
 * Turns the trigger recorded in a message's metadata into one line with a logo, a kind, a title
 * and a hover bar. `readTrigger` decides whether there is anything to draw, and `triggerParts`
 * splits its result into the texts and the link. The hover bar has the time in every case, while
 * its two buttons depend on separate values.
 */
import { HoverAction, HoverBar } from 'bolm-ui/chat/hover-bar';
import type { Message } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { openUrlExternally } from '@/rich-text/links';
import { openBoardCard } from '@/store/board';
import { readTrigger, triggerKindLabel, triggerParts } from '@/triggers/trigger';
import { TriggerLogo } from '@/triggers/trigger-logo';
import { formatClock, formatDayTime } from '@/ui/dates';
import { eventSessionOf } from './board-line';

/** Shows above an agent's message what triggered it. */
export function TriggerHeader({ message }: { message: Message }) {
  const trigger = readTrigger(message.meta?.trigger);
  if (!trigger) return null;
  const { kind, title, extra, link } = triggerParts(trigger);
  // Read from the whole message, not from the trigger's parts, so the card button can appear
  // without a link and the link button without a card.
  const event = eventSessionOf(message);
  return (
    <div className="msg-trigger" data-hoverbar-row>
      <TriggerLogo trigger={trigger} />
      <span>
        <b>{triggerKindLabel(trigger)}</b>
        {kind && ` · ${kind}`}
      </span>
      <span className="msg-trigger-title" title={title}>
        {title}
        {extra && ` · ${extra}`}
      </span>
      <HoverBar
        label={translate('d1.actions')}
        time={formatClock(message.created_at)}
        title={formatDayTime(message.created_at)}
      >
        {link && (
          <HoverAction
            icon="external"
            label={translate('trigger.open')}
            tip={link}
            onClick={() => openUrlExternally(link)}
          />
        )}
        {event && (
          <HoverAction
            icon="board"
            label={translate('trigger.card')}
            onClick={() => openBoardCard({ eventSessionId: event })}
          />
        )}
      </HoverBar>
    </div>
  );
}
