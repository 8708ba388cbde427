/*
 * Shows a thread as a header, a scrolling list and a composer. The store holds the thread's
 * messages with the root first; the channel is found through that root, so until it is there only
 * the header is drawn. Scrolling is left to `useStickyScroll`, which this component steers: new
 * content holds the end, while a requested reply releases it and is brought into view. Reaching
 * the top of the replies loads older ones.
 */
import { Button } from 'bolm-ui/button';
import { DropOverlay } from 'bolm-ui/chat/drop-overlay';
import { TextLine } from 'bolm-ui/chat/line';
import { LoadingSwitch } from 'bolm-ui/loading-switch';
import { useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { useFileDrop } from '@/attachments/use-file-drop';
import { Composer, type ComposerHandle } from '@/composer/composer';
import { useOnSend, usePendingOf } from '@/composer/use-pending';
import { useChannelAgents } from '@/context-usage/context-actions';
import { ContextSection } from '@/context-usage/context-section';
import type { Channel, Message } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { clearReplyFocus } from '@/store/conversations/jump-to-message';
import { loadOlderReplies, loadThread, refreshShownThread } from '@/store/conversations/threads';
import { useStore } from '@/store/state';
import { showMessage } from '@/ui/show-message';
import { MessagesSkeleton } from '@/ui/skeletons';
import { RunActivityBar } from './activity/run-activity-bar';
import { useStoppableRuns } from './activity/use-stop-agent';
import { MessageStream } from './list/message-stream';
import { repliesText } from './message/replies';
import { JumpButton } from './scrolling/jump-button';
import { rowIn } from './scrolling/use-message-focus';
import { useStickyScroll } from './scrolling/use-sticky-scroll';
import { ThreadHead } from './thread-head';
import { ThreadLoadError } from './thread-load-error';
import './chat.css';

/**
 * Shared constants keep the same identity between renders. A new `[]` each time would make the
 * memo below compute again on every render while the thread is missing.
 */
const NO_MESSAGES: Message[] = [];
const NOTHING_PENDING: never[] = [];

function ThreadContext({ channel, rootId }: { channel: Channel; rootId: string }) {
  const agents = useChannelAgents(channel);
  return (
    agents.length > 0 && (
      <div className="thread-context bw-scroll">
        <ContextSection channel={channel} threadRootId={rootId} />
      </div>
    )
  );
}

/** Shows one message with its replies. */
export function ThreadPanel({ rootId }: { rootId: string }) {
  const panel = useRef<HTMLElement>(null);
  const box = useRef<HTMLDivElement>(null);
  const composer = useRef<ComposerHandle>(null);
  // Set only while the thread has more replies, as the button isn't drawn otherwise.
  const older = useRef<HTMLButtonElement>(null);
  const thread = useStore((state) => state.threads[rootId]);
  // A reply to be shown in another thread reads as null here, so this panel neither scrolls to it
  // nor clears it.
  const focus = useStore((state) => (state.focusReply?.threadRootId === rootId ? state.focusReply : null));
  const items = thread?.items ?? NO_MESSAGES;
  const root = items[0];
  // Undefined until the root is loaded, or if the store doesn't have its channel; list and
  // composer wait for it.
  const channel = useStore((state) => state.channels.find(({ id }) => id === root?.channel_id));
  const pending = usePendingOf(channel?.id, rootId);
  // The root is drawn apart from the replies, because the count and the button for older replies
  // stand between them. The memo keeps both arrays the same until `items` changes.
  const [roots, replies] = useMemo(() => [items.slice(0, 1), items.slice(1)], [items]);
  const [contextShown, setContextShown] = useState(false);
  // Set by the activity bar and shown as the composer's placeholder; null brings back the usual
  // text.
  const [hint, setHint] = useState<string | null>(null);
  const stop = useStoppableRuns(channel, rootId);
  // The loaded thread always reaches its newest reply, hence `newer: false`. The jump shortcut is
  // bound to this panel.
  const sticky = useStickyScroll(box, items, { newer: false, shortcut: panel });
  const { hold, reset, release } = sticky;

  // The thread may have missed replies while it was hidden.
  useEffect(() => {
    if (rootId) void refreshShownThread();
  }, [rootId]);

  useOnSend(pending, reset);

  // biome-ignore lint/correctness/useExhaustiveDependencies: both change what is at the end of the list
  useLayoutEffect(() => {
    // Runs before the browser paints, so new rows don't flash at the wrong place. It is skipped
    // while a reply waits to be shown, as holding the end would work against that jump.
    if (!focus) hold();
  }, [items.length, pending, hold]);

  useEffect(() => {
    if (!focus) return;
    // Three outcomes are possible. A row that exists is shown and the request is cleared. With no
    // row and the thread absent or loading, the request stays, and the effect runs again when
    // `thread` changes. With no row after loading, the request is dropped, so it can't keep `hold`
    // switched off.
    const row = rowIn(box.current, focus.messageId);
    if (row) {
      // The end has to be let go before scrolling to the row, or the list could be pulled back
      // down.
      release();
      showMessage(row);
    } else if (!thread || thread.loading) return;
    clearReplyFocus();
  }, [focus, thread, release]);

  const scrolled = () => {
    sticky.onScroll();
    const end = older.current?.getBoundingClientRect().bottom;
    // The button lies above the replies, so its lower edge passes the box's top edge when the
    // reader nears the start. With the box at 100, a button ending at 140 loads more and one
    // ending at 90 doesn't. Without a button `end` is undefined and nothing loads.
    if (box.current && end && end > box.current.getBoundingClientRect().top) void loadOlderReplies(rootId);
  };
  // True only while there are no replies yet, so loading older ones doesn't replace the list with
  // a skeleton. Meanwhile a separate stream draws the pending messages, which keeps a message just
  // sent in sight.
  const firstLoad = thread?.loading === true && replies.length === 0;
  // While older replies are not loaded, the first message's own count is more accurate.
  const count = thread?.hasMore ? Math.max(root?.reply_count ?? 0, replies.length) : replies.length;

  const dropping = useFileDrop({
    scope: panel,
    enabled: channel !== undefined,
    // Files may be dropped anywhere on the panel, and the composer takes them through its handle.
    // Dropping is enabled only with a known channel, since the composer isn't mounted before that.
    onFiles: (files) => composer.current?.addFiles(files),
  });
  return (
    <section ref={panel} className="chat thread" data-drop-zone aria-label={translate('thread.title')}>
      {dropping && (
        <DropOverlay title={translate('attach.dropTitle')} hint={translate('attach.dropThread')} />
      )}
      <ThreadHead
        rootId={rootId}
        root={root}
        channel={channel}
        context={{ shown: contextShown, onToggle: () => setContextShown(!contextShown) }}
      />
      {channel && contextShown && <ThreadContext channel={channel} rootId={rootId} />}
      {channel && root && (
        <>
          <div className="chat-middle">
            <div ref={box} className="chat-scroll bw-scroll" data-scroll-box onScroll={scrolled}>
              <div className="chat-column">
                <MessageStream
                  channel={channel}
                  items={roots}
                  followedBy={replies}
                  pending={NOTHING_PENDING}
                  inThread
                  showDays={false}
                />
                {replies.length > 0 && (
                  <div className="thread-line">
                    <TextLine>{repliesText(count)}</TextLine>
                  </div>
                )}
                {thread?.hasMore && (
                  <Button
                    ref={older}
                    className="chat-older"
                    variant="ghost"
                    size="sm"
                    loading={thread.loading}
                    onClick={() => void loadOlderReplies(rootId)}
                  >
                    {translate('chat.loadOlder')}
                  </Button>
                )}
                <LoadingSwitch loading={firstLoad} placeholder={<MessagesSkeleton rows={2} />}>
                  <MessageStream
                    channel={channel}
                    items={replies}
                    pending={pending}
                    hold={hold}
                    inThread
                    showDays={false}
                  />
                </LoadingSwitch>
                {firstLoad && pending.length > 0 && (
                  <MessageStream
                    channel={channel}
                    items={NO_MESSAGES}
                    pending={pending}
                    inThread
                    showDays={false}
                  />
                )}
                {thread?.error && (
                  <ThreadLoadError
                    error={{ ...thread.errorAt, message: thread.error }}
                    onRetry={() => void loadThread(root)}
                  />
                )}
                <RunActivityBar channel={channel} threadRootId={rootId} onHint={setHint} />
              </div>
            </div>
            <JumpButton state={sticky.state} onJump={() => sticky.jump()} />
          </div>
          <footer className="chat-foot">
            <Composer
              ref={composer}
              channelId={channel.id}
              threadRootId={rootId}
              placeholder={hint ?? translate('chat.placeholderThread')}
              stop={stop}
            />
          </footer>
        </>
      )}
    </section>
  );
}
