import { type FormEvent, useRef } from 'react';

const SEARCHES = '[data-escape="clears"],[role=combobox]';

/**
 * For the content of a dialog: a press beside it closes it no more once something was written in it. A slip of the
 * hand mustn't cost that. `asks`: the dialog itself asks before it lets anything go.
 */
export function useKeepWritten(asks = false) {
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
