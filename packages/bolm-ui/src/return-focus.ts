import { useRef } from 'react';

/** What still has a place on the page once every open menu is gone: an entry stands for its menu's button. */
function lasting(element: Element | null): HTMLElement | null {
  const menu = element?.closest('[role=menu]');
  if (!menu) return element as HTMLElement | null;
  return lasting(document.querySelector(`[aria-controls="${CSS.escape(menu.id)}"]`));
}

/**
 * Gives the focus back to where it was. The primitives only know their own trigger, and most dialogs here
 * are opened by state, without one.
 */
export function useReturnFocus(): { remember: () => void; onCloseAutoFocus: (event: Event) => void } {
  const before = useRef<HTMLElement | null>(null);
  return {
    remember: () => {
      before.current = lasting(document.activeElement);
    },
    onCloseAutoFocus: (event) => {
      event.preventDefault();
      // Whoever pressed something else meanwhile has moved on.
      const free = !document.activeElement || document.activeElement === document.body;
      if (free && before.current?.isConnected) before.current.focus();
    },
  };
}
