/*
 * Renders one row of the thread list with its texts, unread count and actions. The same menu is
 * offered in two ways, from a button in the row and at the pointer after a right-click, so both
 * use one component. Opening a thread and marking it as read go to the store. The row itself
 * remembers only where its context menu is open.
 */
import { CountBadge } from 'bolm-ui/badge';
import { MenuAt, MenuItem, MenuSeparator } from 'bolm-ui/menu';
import { memo, useState } from 'react';
import type { ThreadItem } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { threadTime } from '@/rules/thread-list';
import { useTimeText } from '@/runs/clock';
import { openThread } from '@/store/conversations/threads';
import { markThreadItemRead } from '@/store/inbox/thread-inbox';
import { AreaIconButton } from '@/ui/area/area-icon-button';
import { AreaRow } from '@/ui/area/area-row';
import { AreaRowMenu } from '@/ui/area/area-row-menu';
import { goToMessage } from '@/ui/go-to-message';
import { MessageAvatar } from './message-avatar';
import { MessageLine } from './message-line';
import { authorAndSnippet, messageSnippet, threadTimeLabel } from './thread-words';

function ThreadMenu({ th }: { th: ThreadItem }) {
  // Points to the root message in its channel. The last menu item jumps there, while the first one
  // opens the thread itself.
  const place = { channelId: th.channel.id, messageId: th.root.id };
  return (
    <>
      <MenuItem icon="thread" onSelect={() => void openThread(th.root)}>
        {translate('art.open')}
      </MenuItem>
      {th.unread_count > 0 && (
        <MenuItem icon="check" onSelect={() => markThreadItemRead(th)}>
          {translate('threads.markRead')}
        </MenuItem>
      )}
      <MenuSeparator />
      <MenuItem icon="external" onSelect={() => void goToMessage(place)}>
        {translate('art.openPlace')}
      </MenuItem>
    </>
  );
}

const unreadText = (n: number) => translate('threads.unread', { n });
/**
 * Only the number 1 has its own text; 0 uses the plural one, just like 2.
 */
const repliesText = (n: number) => (n === 1 ? translate('chat.reply1') : translate('chat.replies', { n }));

function ThreadState({ th, failed }: { th: ThreadItem; failed: boolean }) {
  // A failed run takes the place of the last reply. If there is neither, `last` is empty and the
  // reply count stands alone, without the dot that would separate the two.
  const last = failed ? translate('art.runFailed') : th.last_reply && authorAndSnippet(th.last_reply);
  return (
    <span className="thr-state">
      {last && <span data-tone={failed ? 'error' : undefined}>{last}</span>}
      <span>{(last ? '· ' : '') + repliesText(th.reply_count)}</span>
    </span>
  );
}

interface ThreadRowProps {
  th: ThreadItem;
  place: string;
  /** Whether the side panel shows this thread. */
  open: boolean;
  /** Whether an agent's run in this thread has failed. */
  failed: boolean;
}

/**
 * `memo` compares the props one by one. The strings and booleans compare by value, so when the
 * list renders again, a row follows only if its thread object was replaced or one of these values
 * changed.
 */
export const ThreadRow = memo(function ThreadRow({ th, place, open, failed }: ThreadRowProps) {
  // The pointer position at which the context menu is open, or null while it is closed.
  const [menu, setMenu] = useState<{ x: number; y: number } | null>(null);
  const unread = th.unread_count;
  // The label depends on the current time as well as on the thread, so it is passed as a function
  // that can be evaluated again later.
  const when = useTimeText(() => threadTimeLabel(threadTime(th)));
  return (
    <li
      data-id={th.root.id}
      onContextMenu={(event) => {
        // Keeps the browser's own context menu from opening as well.
        event.preventDefault();
        setMenu({ x: event.clientX, y: event.clientY });
      }}
    >
      <AreaRow
        className="thr-row"
        label={unread > 0 ? `${place}: ${unreadText(unread)}` : place}
        current={open}
        unread={unread > 0}
        unreadTip={translate('art.unreadDot')}
        lead={<MessageAvatar message={th.root} size={22} />}
        title={<MessageLine message={th.root} place={place} />}
        sub={
          <>
            <span className="thr-snippet">{messageSnippet(th.root)}</span>
            <ThreadState th={th} failed={failed} />
          </>
        }
        rest={
          <>
            {when}
            <CountBadge value={unread} mention />
          </>
        }
        hover={
          <>
            {unread > 0 && (
              <AreaIconButton
                sm
                icon="check"
                label={translate('threads.markRead')}
                onClick={() => markThreadItemRead(th)}
              />
            )}
            <AreaRowMenu>
              <ThreadMenu th={th} />
            </AreaRowMenu>
          </>
        }
        onOpen={() => void openThread(th.root)}
      />
      {menu && (
        <MenuAt {...menu} label={place} onClose={() => setMenu(null)}>
          <ThreadMenu th={th} />
        </MenuAt>
      )}
    </li>
  );
});
