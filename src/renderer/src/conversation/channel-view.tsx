import { Button } from 'bolm-ui/button';
import { DropOverlay } from 'bolm-ui/chat/drop-overlay';
import { EmptyState } from 'bolm-ui/empty-state';
import { ErrorState } from 'bolm-ui/error-state';
import { LoadingSwitch } from 'bolm-ui/loading-switch';
import { Spinner } from 'bolm-ui/spinner';
import { useCallback, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { useFileDrop } from '@/attachments/use-file-drop';
import { Composer, type ComposerHandle } from '@/composer/composer';
import { newConversationPlace } from '@/composer/drafts';
import { agentsAnswerIn, placeholderFor } from '@/composer/placeholder';
import { useOnSend, usePendingOf } from '@/composer/use-pending';
import type { Agent } from '@/lib/records/agents';
import type { Channel, Message } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { conversationTitle } from '@/rules/conversation-title';
import {
  loadLatestMessages,
  loadNewerMessages,
  loadOlderMessages,
  reloadChannelMessages,
} from '@/store/conversations/message-loading';
import { currentPersonId } from '@/store/place/context';
import { registerReaderPlace } from '@/store/place/reader-place';
import { useStore } from '@/store/state';
import type { MessageList } from '@/store/types';
import { AgentAvatar } from '@/ui/agent-avatar';
import { dmAgentId, isAgentPairDm, useAgentsIndex } from '@/ui/people';
import { NoChannelState, SignInAgain } from '@/ui/section-states';
import { MessagesSkeleton } from '@/ui/skeletons';
import { RunActivityBar } from './activity/run-activity-bar';
import { useStoppableRuns } from './activity/use-stop-agent';
import { ChannelHead, usePairNames } from './channel-head';
import { InactiveAgentNote } from './inactive-agent-note';
import { MessageStream } from './list/message-stream';
import { NoticeBar } from './notice-bar';
import { JumpButton } from './scrolling/jump-button';
import { messageInSight } from './scrolling/reading-place';
import { useMessageFocus } from './scrolling/use-message-focus';
import { useStickyScroll } from './scrolling/use-sticky-scroll';
import './texts';
import './event-texts';
import './approval-texts';
import '@/agents/instructions/texts';
import './chat.css';

const OLDER_AT_PX = 40;
const NEWER_AT_PX = 240;
const SIGNED_OUT = 401;
/** For this long after a jump, newer pages don't load: its smooth scroll may pass the point that loads them. */
const AFTER_JUMP_MS = 1200;
const WORTH_A_BUTTON = 50;
const NO_MESSAGES: Message[] = [];

function EmptyChannel({ channel, partner }: { channel: Channel; partner: Agent | undefined }) {
  if (!partner) {
    const hint = agentsAnswerIn(channel) ? 'chat.emptyHint' : 'chat.emptyHintPeople';
    return <NoChannelState title={translate('chat.empty')}>{translate(hint)}</NoChannelState>;
  }
  return (
    <EmptyState
      art={
        <AgentAvatar
          agentId={partner.id}
          size={72}
          state={partner.is_active ? 'idle' : 'sleeping'}
          interactive
        />
      }
      title={partner.name}
    >
      {translate(partner.is_active ? 'chat.emptyDm' : 'chat.emptyDmOff', { name: partner.name })}
    </EmptyState>
  );
}

function LoadFailed({ channelId, list }: { channelId: string; list: MessageList }) {
  return (
    <ErrorState
      error={{ ...list.errorAt, message: list.error }}
      retryLabel={translate('retry')}
      retrying={list.loading}
      onRetry={() => void loadLatestMessages(channelId, true)}
      actions={list.errorAt?.status === SIGNED_OUT && <SignInAgain />}
    />
  );
}

function ReadOnlyNote({ channel }: { channel: Channel }) {
  return (
    <p className="chat-readonly">
      {channel.members.slice(0, 2).map(({ id }) => (
        <AgentAvatar key={id} agentId={id} size={16} still />
      ))}
      {translate('chat.readOnlyAgents', usePairNames(channel))}
    </p>
  );
}

function Conversation({ channel, toCome }: { channel: Channel; toCome: boolean }) {
  const { id } = channel;
  const box = useRef<HTMLDivElement>(null);
  const composer = useRef<ComposerHandle>(null);
  const list = useStore((state) => state.lists[id]);
  const pending = usePendingOf(id, null);
  const partner = useAgentsIndex().byId.get(dmAgentId(channel) ?? '');
  const pair = isAgentPairDm(channel);
  const [hint, setHint] = useState<string | null>(null);
  const stop = useStoppableRuns(channel, null);

  const items = list?.items ?? NO_MESSAGES;
  const newer = list?.hasNewer === true;
  // A channel without any messages needs no loading placeholder.
  const firstLoad = Boolean(channel.last_message_at) && (!list || (list.loading && items.length === 0));
  const onJump = useCallback(() => void reloadChannelMessages(id), [id]);
  // While newer pages are missing, pending messages stay hidden. If loading fails, they are shown anyway:
  // the person's own words must not vanish.
  const stranded = newer && Boolean(list?.error);
  const shownPending = useMemo(() => (newer && !stranded ? [] : pending), [newer, stranded, pending]);
  const own = shownPending.length > 0;
  const sticky = useStickyScroll(box, items, { newer, own, shortcut: 'window', onJump });
  const { atEnd, hold, reset, release, onScroll } = sticky;
  const jumpedAt = useMessageFocus(id, box, release);

  // Sending a message brings the list to its end, wherever the person was reading.
  useOnSend(pending, () => {
    reset();
    if (newer) onJump();
  });

  useEffect(
    () => registerReaderPlace(id, () => (atEnd() || !box.current ? null : messageInSight(box.current))),
    [id, atEnd],
  );

  // biome-ignore lint/correctness/useExhaustiveDependencies: each of them changes what is at the end of the list
  useLayoutEffect(() => hold(), [items.length, shownPending, firstLoad, newer, hold]);

  const loadNewerNearEnd = () => {
    const view = box.current;
    if (!view || view.scrollHeight - view.scrollTop - view.clientHeight >= NEWER_AT_PX) return;
    const wait = jumpedAt.current + AFTER_JUMP_MS - Date.now();
    // Retried by a timer: a person who has already reached the end can't scroll further to trigger the load.
    if (wait > 0) setTimeout(loadNewerNearEnd, wait);
    else void loadNewerMessages(id);
  };
  const scrolled = () => {
    onScroll();
    const view = box.current;
    if (!view) return;
    if (view.scrollTop < OLDER_AT_PX) void loadOlderMessages(id);
    if (newer && !atEnd()) loadNewerNearEnd();
  };
  // A page full of thread replies leaves few messages to show. A list too short to scroll loads more by itself.
  // biome-ignore lint/correctness/useExhaustiveDependencies: after a failure it must not retry in a loop
  useEffect(() => {
    const view = box.current;
    if (!view || items.length === 0 || view.scrollHeight > view.clientHeight) return;
    void loadOlderMessages(id);
    if (newer) loadNewerNearEnd();
  }, [id, items.length, newer]);

  const dropping = useFileDrop({
    scope: 'window',
    enabled: !pair && !toCome,
    onFiles: (files) => composer.current?.addFiles(files),
  });
  const content = () => {
    if (list?.error && items.length === 0) {
      return (
        <>
          <LoadFailed channelId={id} list={list} />
          {/* The person's unsent messages stay visible when loading fails. */}
          {pending.length > 0 && (
            <MessageStream channel={channel} items={items} pending={pending} hold={hold} />
          )}
        </>
      );
    }
    if (items.length === 0 && pending.length === 0)
      return <EmptyChannel channel={channel} partner={partner} />;
    return (
      <>
        {list?.hasMore && items.length >= WORTH_A_BUTTON && (
          <Button
            className="chat-older"
            variant="ghost"
            size="sm"
            loading={list.loading}
            onClick={() => void loadOlderMessages(id)}
          >
            {translate('chat.loadOlder')}
          </Button>
        )}
        <MessageStream channel={channel} items={items} pending={shownPending} hold={hold} />
        {newer && list?.loading && <Spinner size={16} label="" />}
      </>
    );
  };
  const empty = !firstLoad && items.length === 0 && pending.length === 0;
  return (
    <main className="chat">
      {dropping && (
        <DropOverlay
          title={translate('attach.dropTitle')}
          hint={translate('attach.dropHint', { name: conversationTitle(channel, partner?.name) })}
        />
      )}
      <div inert={toCome}>
        <ChannelHead channel={channel} />
      </div>
      <NoticeBar />
      <div className="chat-middle">
        <div
          ref={box}
          className="chat-scroll bw-scroll"
          data-scroll-box
          data-empty={empty || undefined}
          onScroll={scrolled}
        >
          <div className="chat-column">
            <LoadingSwitch loading={firstLoad} placeholder={<MessagesSkeleton rows={6} />}>
              {content()}
            </LoadingSwitch>
            {/* A message sent before the list has loaded is shown immediately. */}
            {firstLoad && pending.length > 0 && (
              <MessageStream channel={channel} items={NO_MESSAGES} pending={pending} />
            )}
            {!newer && <RunActivityBar channel={channel} threadRootId={null} onHint={setHint} />}
          </div>
        </div>
        {!firstLoad && <JumpButton state={sticky.state} onJump={() => sticky.jump()} />}
      </div>
      <footer className="chat-foot">
        {pair ? (
          <ReadOnlyNote channel={channel} />
        ) : (
          <>
            {partner && !partner.is_active && <InactiveAgentNote agent={partner} />}
            <Composer
              ref={composer}
              channelId={id}
              threadRootId={null}
              placeholder={hint ?? placeholderFor(channel, partner)}
              stop={stop}
              toCome={toCome}
            />
          </>
        )}
      </footer>
    </main>
  );
}

/** Returns a placeholder channel, shown while the service creates the first conversation with an agent. */
function useChannelToCome(agentId: string | null): Channel | null {
  const name = useAgentsIndex().byId.get(agentId ?? '')?.name ?? '';
  const userId = useStore(currentPersonId) ?? '';
  return useMemo(() => {
    if (agentId === null) return null;
    const members: Channel['members'] = [
      { type: 'user', id: userId },
      { type: 'agent', id: agentId },
    ];
    return { id: newConversationPlace(agentId), kind: 'dm', name, topic: null, members, unread_count: 0 };
  }, [agentId, name, userId]);
}

interface ChannelViewProps {
  channelId: string | null;
  /** The agent with whom the first conversation is being created. */
  awaitedAgentId: string | null;
}

export function ChannelView({ channelId, awaitedAgentId }: ChannelViewProps) {
  const known = useStore((state) => state.channels.find(({ id }) => id === channelId));
  const toCome = useChannelToCome(awaitedAgentId);
  const channel = toCome ?? known;
  if (!channel) return null;
  // The key stays the same once the service has created a first conversation, so that the person can go on
  // writing or dictating in the same field.
  return <Conversation key={dmAgentId(channel) ?? channel.id} channel={channel} toCome={toCome !== null} />;
}
