import { isFocusFree } from 'bolm-ui/return-focus';
import { type ComponentProps, useEffect, useRef } from 'react';
import { composerField } from '@/ui/focus-composer';

export type OutcomeProps = ComponentProps<'span'>;

/**
 * A card's buttons disappear once the person has decided. The focus then moves to the text that states the outcome, so
 * that screen readers read it. Spread `outcome` on that text's element.
 */
export function useOutcomeFocus(isOpen: boolean) {
  const ref = useRef<HTMLSpanElement>(null);
  const decidedHere = useRef(false);
  useEffect(() => {
    // Without scrolling: the person may have scrolled on during the request.
    if (!isOpen && decidedHere.current && isFocusFree()) ref.current?.focus({ preventScroll: true });
  }, [isOpen]);
  const outcome: OutcomeProps = {
    ref,
    tabIndex: -1,
    onKeyDown({ key, ctrlKey, metaKey, altKey }) {
      // Typing goes to the composer. Many keyboards need Alt, or Ctrl and Alt, for an @.
      if (key.length === 1 && !metaKey && (!ctrlKey || altKey)) composerField()?.focus();
    },
  };
  return {
    outcome,
    noteDecision: () => {
      decidedHere.current = true;
    },
  };
}
