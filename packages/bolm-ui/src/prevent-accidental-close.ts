import { type FormEvent, useRef } from 'react';

const SEARCHES = '[data-escape="clears"],[role=combobox]';

/**
 * Keeps an accidental click outside a dialog from closing it once the person has written something in it.
 * `asks`: the dialog itself asks before it discards the text, so the click may close it.
 */
export function usePreventAccidentalClose(asks = false) {
  const written = useRef(false);
  return {
    onInput: ({ target }: FormEvent) => {
      if (target instanceof Element && target.matches('textarea,input') && !target.matches(SEARCHES)) {
        written.current = true;
      }
    },
    onInteractOutside: (event: Event) => {
      if (written.current && !asks) event.preventDefault();
    },
  };
}
