import { type RefObject, useEffect, useRef } from 'react';
import { loadOlderMessages } from '@/store/conversations/message-loading';
import { clearFocusMessage } from '@/store/panels';
import { useStore } from '@/store/state';
import { showMessage } from '@/ui/show-message';

/** The search for a message ends after this many older pages. */
const MOST_PAGES = 8;

/** Searches one list only: a thread's first message can be shown in the channel and in the thread at once. */
export const rowIn = (list: HTMLElement | null, messageId: string): HTMLElement | null =>
  list?.querySelector<HTMLElement>(`#${CSS.escape(`msg-${messageId}`)}`) ?? null;

/** Scrolls to the message that the person wants to see. Returns the time of the last such jump. */
export function useMessageFocus(
  channelId: string,
  box: RefObject<HTMLElement | null>,
  release: () => void,
): RefObject<number> {
  const focus = useStore((state) =>
    state.focusMessage?.channelId === channelId ? state.focusMessage : null,
  );
  const list = useStore((state) => state.lists[channelId]);
  const jumpedAt = useRef(0);
  const pages = useRef(0);
  useEffect(() => {
    if (!focus) {
      pages.current = 0;
      return;
    }
    const row = rowIn(box.current, focus.messageId);
    if (row) {
      jumpedAt.current = Date.now();
      release();
      showMessage(row);
      clearFocusMessage();
    } else if (list && !list.loading) {
      // Some loaded messages have no row of their own, so loading older pages wouldn't help.
      const known = list.items.some((message) => message.id === focus.messageId);
      if (!known && list.hasMore && list.items.length > 0 && pages.current < MOST_PAGES) {
        pages.current += 1;
        void loadOlderMessages(channelId);
      } else clearFocusMessage();
    }
  }, [focus, list, channelId, box, release]);
  return jumpedAt;
}
