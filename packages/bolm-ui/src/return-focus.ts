import { useRef } from 'react';

const FOCUSABLE = 'a[href],button:enabled,input:enabled,textarea:enabled,select:enabled,[tabindex="0"]';

/** Nobody has the focus. Whoever pressed something else meanwhile has moved on and keeps it. */
export const isFocusFree = (): boolean => !document.activeElement || document.activeElement === document.body;

/** What still has a place on the page once every open menu is gone: an entry stands for its menu's button. */
export function lastingFocus(element = document.activeElement): HTMLElement | null {
  const menu = element?.closest('[role=menu]');
  if (!menu) return element as HTMLElement | null;
  return lastingFocus(document.querySelector(`[aria-controls="${CSS.escape(menu.id)}"]`));
}

interface Spot {
  parent: Element;
  index: number;
}

/** Where an element stands, from its parent outwards. */
function spotsOf(element: Element | null): Spot[] {
  const parent = element?.parentElement;
  if (!element || !parent || parent === document.body) return [];
  return [{ parent, index: [...parent.children].indexOf(element) }, ...spotsOf(parent)];
}

/** What took the place of an element that is gone, such as the next row of a list. */
function successor(spots: Spot[]): HTMLElement | null | undefined {
  const spot = spots.find(({ parent }) => parent.isConnected);
  const next = spot?.parent.children[Math.min(spot.index, spot.parent.children.length - 1)];
  if (next?.matches(FOCUSABLE)) return next as HTMLElement;
  return next?.querySelector<HTMLElement>(FOCUSABLE) ?? spot?.parent.querySelector<HTMLElement>(FOCUSABLE);
}

/**
 * Gives the focus back to where it was. The primitives only know their own trigger, and most dialogs here
 * are opened by state, without one.
 */
export function useReturnFocus(): { remember: () => void; onCloseAutoFocus: (event: Event) => void } {
  const before = useRef<{ element: HTMLElement | null; spots: Spot[] }>({ element: null, spots: [] });
  return {
    remember: () => {
      const element = lastingFocus();
      before.current = { element, spots: spotsOf(element) };
    },
    onCloseAutoFocus: (event) => {
      event.preventDefault();
      if (!isFocusFree()) return;
      const { element, spots } = before.current;
      if (element?.isConnected) element.focus();
      else successor(spots)?.focus();
    },
  };
}
