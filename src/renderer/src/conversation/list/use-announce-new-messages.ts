import { announce } from 'bolm-ui/announce';
import { useEffect, useRef } from 'react';
import type { Message } from '@/lib/records/messages';
import { hasArrivedSince } from '@/store/conversations/fresh-messages';
import { isOwnMessage } from '@/store/message-facts';
import { messagesReadAloud } from '@/voice/call-target';

/** Matches what open dialogs and the settings hide from screen readers. */
const COVERED = '[inert], [aria-hidden=true]';

/**
 * Announces new messages from others to screen readers, with the text of their rows. A live region around the rows
 * would also announce every button that appears in them, and each older message that loads.
 */
export function useAnnounceNewMessages(items: readonly Message[], openedAt: number): void {
  const known = useRef(new Set<string>());
  useEffect(() => {
    for (const message of items) {
      if (known.current.has(message.id)) continue;
      // A message that arrives behind a dialog isn't announced later either.
      known.current.add(message.id);
      if (!hasArrivedSince(message.id, openedAt) || isOwnMessage(message)) continue;
      if (messagesReadAloud.has(message.id)) continue;
      const row = document.getElementById(`msg-${message.id}`);
      if (!row || row.closest(COVERED)) continue;
      const pictures = Array.from(row.querySelectorAll('.bw-tile'), ({ ariaLabel }) => ariaLabel);
      // Makes the browser render the row: until it has been on the screen, its `innerText` is empty.
      row.toggleAttribute('data-read-out', true);
      // biome-ignore lint/performance/useDomNodeTextContent: `textContent` joins the words of neighbouring elements
      announce([row.innerText, ...pictures].join('\n'));
      row.toggleAttribute('data-read-out', false);
    }
  }, [items, openedAt]);
}
