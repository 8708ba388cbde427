import { type RefObject, useEffect, useEffectEvent } from 'react';
import { isDictating } from '@/lib/writing';
import { isFreeEscape } from '@/ui/free-escape';

/** Leaves the page on Escape, even from a filled field of the column: `leave` asks about unsaved edits. */
export function useColumnEscape(column: RefObject<HTMLElement | null>, leave: () => void): void {
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    // While the settings cover the column, Escape closes them instead.
    const covered = column.current?.closest('[inert]');
    if (covered || !isFreeEscape(event, column.current) || isDictating()) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    leave();
  });
  useEffect(() => {
    window.addEventListener('keydown', onKeyDown, true);
    return () => window.removeEventListener('keydown', onKeyDown, true);
  }, []);
}
