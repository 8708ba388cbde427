/*
 * Shows a station's stored messages and, if it opens as a direct message, also what was written
 * since, with a composer below. `live` is the switch: it is null for threads and read-only
 * stations, which leaves out the newer messages, the composer and the file drop. History comes
 * from the station and newer messages from the store, so the two are filtered against each other
 * before they are shown in one list. The numbers of newer and pending messages then drive the
 * scrolling.
 */
import { DropOverlay } from 'bolm-ui/chat/drop-overlay';
import { TextLine } from 'bolm-ui/chat/line';
import { EmptyState } from 'bolm-ui/empty-state';
import { PanelFrame } from 'bolm-ui/panel-frame';
import { type ReactNode, type RefObject, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { useFileDrop } from '@/attachments/use-file-drop';
import { Composer, type ComposerHandle } from '@/composer/composer';
import { placeholderFor } from '@/composer/placeholder';
import { useOnSend, usePendingOf } from '@/composer/use-pending';
import type { BoardStation } from '@/lib/records/board';
import type { Channel } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { showBoardTalk } from '@/store/conversations/channels';
import { loadLatestMessages } from '@/store/conversations/message-loading';
import { useStore } from '@/store/state';
import type { PendingSend } from '@/store/types';
import { AreaIconButton } from '@/ui/area/area-icon-button';
import { dmAgentId, useAgentsIndex } from '@/ui/people';
import type { ConversationParts } from './conversation-parts';
import { BoardStationMessage } from './station-message';
import { stationOpenKind } from './stations';

/** The distance from the end, in pixels, up to which the newest message counts as visible. */
const END_PX = 15;

/** Returns the messages of a direct conversation that are newer than the station's history. */
function useSince({ last_at, messages }: BoardStation, live: Channel | null) {
  // Without a live channel the id is undefined, so neither effect does anything and the result is
  // an empty list.
  const id = live?.id;
  const list = useStore((state) => (id ? state.lists[id] : undefined));
  // True only while the store has no list for the channel. Once a list is there, even an empty
  // one, nothing more is loaded from here.
  const isMissing = id !== undefined && !list;
  useEffect(() => {
    if (isMissing) void loadLatestMessages(id);
  }, [isMissing, id]);
  // The return value goes back to React as the cleanup, which runs when the id changes or the
  // panel goes away.
  useEffect(() => (id ? showBoardTalk(id) : undefined), [id]);
  return useMemo(() => {
    // A message has to pass both tests: its id is not in the history, and it was created strictly
    // after `last_at`. With `last_at` at 10:00:00, an unknown message from 9:59:00 stays out and
    // one from 10:00:05 is kept. Without `last_at` the limit is 0, so in practice only the id
    // decides.
    const known = new Set(messages.map((message) => message.id));
    const from = last_at ? Date.parse(last_at) : 0;
    return (list?.items ?? []).filter(
      (message) => !known.has(message.id) && Date.parse(message.created_at) > from,
    );
  }, [list?.items, messages, last_at]);
}

/** Scrolls to the newest message, at first and when one is added, unless the person has scrolled up. */
function useNewestInSight(content: RefObject<HTMLElement | null>, news: number, own: readonly PendingSend[]) {
  // Starts as true so that the first layout effect goes to the end. It is a ref because scrolling
  // changes it often and nothing rendered depends on it.
  const atEnd = useRef(true);
  const goToEnd = () => {
    // The scrolling element is an ancestor found by its class, not the content itself. If no
    // ancestor has the class, scrolling is skipped silently.
    const box = content.current?.closest('.bw-scroll');
    if (box) box.scrollTop = box.scrollHeight;
  };
  useEffect(() => {
    const box = content.current?.closest('.bw-scroll');
    if (!box) return;
    // Holds the values of the previous scroll event, which are needed to tell a move upwards from
    // a change of height.
    let last = { top: 0, height: 0 };
    // With a height of 1000 and a visible part of 400, a `top` of 590 leaves 10 pixels, which
    // counts as the end. Moving from 600 to 500 at the same height leaves 100 and clears the flag.
    // Moving down without reaching the end leaves the flag as it was.
    const look = () => {
      const { scrollTop: top, scrollHeight: height, clientHeight } = box;
      if (height - top - clientHeight <= END_PX) atEnd.current = true;
      // If the height has changed too, the list has moved because of its rows, not because the person scrolled.
      else if (top < last.top && height === last.height) atEnd.current = false;
      last = { top, height };
    };
    box.addEventListener('scroll', look, { passive: true });
    return () => box.removeEventListener('scroll', look);
  }, [content]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs when a message is added at the end
  useLayoutEffect(() => {
    // Runs before the browser paints, so a new message doesn't first appear below the visible
    // part.
    if (atEnd.current) goToEnd();
  }, [news, own.length]);
  // This path doesn't ask `atEnd`: the person's own message is brought into view even after they
  // scrolled up.
  useOnSend(own, goToEnd);
}

interface BoardStationPanelProps {
  station: BoardStation;
  title: string;
  /** The title with links to the place and the agents in it. */
  titleNode: ReactNode;
  /**
   * Without a channel the station can only be read.
   */
  channel: Channel | undefined;
  parts: ConversationParts;
  onOpen: () => void;
  onClose: () => void;
}

/** Shows the messages of one station. In a direct message, the person can continue the conversation here. */
export function BoardStationPanel(props: BoardStationPanelProps) {
  const { station, title, titleNode, channel, parts, onOpen, onClose } = props;
  const { Stream, Activity, InactiveNote } = parts;
  // The kind is tested first and the channel comes second, so that the result is the channel
  // itself and not a boolean.
  const live = (stationOpenKind(station, channel) === 'dm' && channel) || null;
  const newer = useSince(station, live);
  const pending = usePendingOf(live?.id, null);
  // Set by `Activity` through `onHint`. While it isn't null, it replaces the composer's usual
  // placeholder.
  const [hint, setHint] = useState<string | null>(null);
  const content = useRef<HTMLDivElement>(null);
  const partner = useAgentsIndex().byId.get((live && dmAgentId(live)) ?? '');
  // Pending messages count too, so the first message sent from an empty station replaces the empty
  // state at once.
  const added = newer.length + pending.length;

  useNewestInSight(content, newer.length, pending);

  const panel = useRef<HTMLElement>(null);
  const composer = useRef<ComposerHandle>(null);
  // Files may be dropped anywhere on the panel and are handed to the composer through its ref,
  // which is set only while `live` exists.
  const dropping = useFileDrop({
    scope: panel,
    enabled: live !== null,
    onFiles: (files) => composer.current?.addFiles(files),
  });

  return (
    <PanelFrame
      ref={panel}
      className="bd-station"
      label={title}
      title={<span title={title}>{titleNode}</span>}
      closeLabel={translate('ar.close')}
      onClose={onClose}
      actions={
        <AreaIconButton
          icon="arrowRight"
          label={translate(station.thread_root_id ? 'board.openThread' : 'board.openChat')}
          onClick={onOpen}
        />
      }
      foot={
        live && (
          <>
            {partner && !partner.is_active && <InactiveNote agent={partner} />}
            <Composer
              ref={composer}
              channelId={live.id}
              threadRootId={null}
              placeholder={hint ?? placeholderFor(live, partner)}
            />
          </>
        )
      }
    >
      {dropping && (
        <DropOverlay
          title={translate('attach.dropTitle')}
          hint={translate('attach.dropHint', { name: partner?.name ?? title })}
        />
      )}
      <div ref={content}>
        {station.messages.length + added === 0 && (
          <EmptyState icon="thread" title={translate('state.historyTitle')}>
            {translate('state.historyHint')}
          </EmptyState>
        )}
        {station.messages.map((message) => (
          <BoardStationMessage key={message.id} m={message} />
        ))}
        {live && added > 0 && (
          <>
            <TextLine>{translate('board.sinceThen')}</TextLine>
            <Stream channel={live} items={newer} pending={pending} showDays={false} />
          </>
        )}
        {live && <Activity channel={live} threadRootId={null} onHint={setHint} />}
      </div>
    </PanelFrame>
  );
}
