import { useEffect, useRef } from 'react';
import type { Message } from '@/lib/records/messages';
import { hasArrived } from '@/store/conversations/fresh-messages';
import { isOwnMessage } from '@/store/message-facts';
import { saidInCalls } from '@/voice/call-target';

declare global {
  interface Element {
    /** The types of the DOM don't know it yet. */
    ariaNotify?(text: string): void;
  }
}

/**
 * Hands what others write here to a screen reader, as it stands in its row. A live region around the rows would
 * also tell of every button that appears in them and of each older message that is loaded.
 */
export function useReadOut(items: readonly Message[]): void {
  const known = useRef<Set<string> | null>(null);
  useEffect(() => {
    const before = known.current;
    known.current = new Set(items.map(({ id }) => id));
    if (!before) return;
    for (const message of items) {
      if (before.has(message.id) || !hasArrived(message.id) || isOwnMessage(message)) continue;
      if (saidInCalls.has(message.id)) continue;
      const row = document.getElementById(`msg-${message.id}`);
      if (!row?.ariaNotify) continue;
      // Until it has been on the screen, a row has no text for `innerText`.
      row.toggleAttribute('data-read-out', true);
      // biome-ignore lint/performance/useDomNodeTextContent: words of neighbouring elements must not run together
      row.ariaNotify(row.innerText);
      row.toggleAttribute('data-read-out', false);
    }
  }, [items]);
}
