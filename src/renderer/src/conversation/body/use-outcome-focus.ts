import { isFocusFree } from 'bolm-ui/return-focus';
import { type ComponentProps, useEffect, useRef } from 'react';
import { composerFieldBeside } from '@/ui/focus-composer';
import { latinKey } from '@/ui/latin-key';

/** For this long after the decision, the outcome is scrolled into view. Later, the person may be reading elsewhere. */
const SCROLLS_MS = 2000;

export type OutcomeProps = ComponentProps<'span'>;

/**
 * A card's buttons disappear once the person has decided. The focus then moves to the text that states the outcome, so
 * that screen readers read it. Spread `outcome` on that text's element.
 */
export function useOutcomeFocus(isOpen: boolean) {
  const ref = useRef<HTMLSpanElement>(null);
  const decidedAt = useRef<number | null>(null);
  useEffect(() => {
    if (isOpen || decidedAt.current === null || !isFocusFree()) return;
    ref.current?.focus({ preventScroll: Date.now() - decidedAt.current > SCROLLS_MS });
  }, [isOpen]);
  const outcome: OutcomeProps = {
    ref,
    tabIndex: -1,
    onKeyDown(event) {
      const { currentTarget, key, ctrlKey, metaKey, altKey } = event;
      // Typing and pasting go to this conversation's composer. Many keyboards need Alt, or Ctrl and Alt, for an @.
      const isShortcut = metaKey || (ctrlKey && !altKey);
      if (key.length !== 1 || (isShortcut && latinKey(event) !== 'v')) return;
      composerFieldBeside(currentTarget)?.focus();
    },
  };
  return {
    outcome,
    noteDecision: () => {
      decidedAt.current = Date.now();
    },
  };
}
