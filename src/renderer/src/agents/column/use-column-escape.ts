import { type RefObject, useEffect, useEffectEvent } from 'react';
import { isDictating } from '@/lib/writing';
import { isFreeEscape } from '@/ui/free-escape';

/** Escape leaves the page, from a filled field of the column too: unsaved edits are asked about. */
export function useColumnEscape(column: RefObject<HTMLElement | null>, leave: () => void): void {
  const hear = useEffectEvent((event: KeyboardEvent) => {
    // The settings cover the page and close by the same key.
    const covered = column.current?.closest('[inert]');
    if (covered || !isFreeEscape(event, column.current) || isDictating()) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    leave();
  });
  useEffect(() => {
    window.addEventListener('keydown', hear, true);
    return () => window.removeEventListener('keydown', hear, true);
  }, []);
}
