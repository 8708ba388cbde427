import { type RefObject, useRef, useState } from 'react';

const FOCUSABLE = 'a[href],:is(button,input,textarea,select):not(:disabled),[tabindex="0"]';

/** Nobody has the focus. Whoever pressed something else meanwhile has moved on and keeps it. */
export const isFocusFree = (): boolean => !document.activeElement || document.activeElement === document.body;

/** Points that menus open at, with what had the focus before: they go with their menu. */
const points = new WeakMap<Element, HTMLElement | null>();

/** What still has a place on the page once every open menu is gone: an entry stands for its menu's button. */
export function lastingFocus(element = document.activeElement): HTMLElement | null {
  const menu = element?.closest('[role=menu]');
  if (!menu) return element as HTMLElement | null;
  const trigger = document.querySelector(`[aria-controls="${CSS.escape(menu.id)}"]`);
  return (trigger && points.get(trigger)) ?? lastingFocus(trigger);
}

/** The `ref` of such a point. */
export function noteMenuPoint(point: Element | null): void {
  if (point) points.set(point, lastingFocus());
}

interface Spot {
  parent: Element;
  index: number;
}

/** Where an element stands, from its parent outwards. The page itself, when nobody had the focus, stands nowhere. */
function spotsOf(element: Element | null): Spot[] {
  const parent = element?.parentElement;
  if (!element || !parent || element === document.body || parent === document.body) return [];
  return [{ parent, index: [...parent.children].indexOf(element) }, ...spotsOf(parent)];
}

/** What took the place of an element that is gone, such as the next row of a list. */
function focusSuccessor(spots: Spot[]): void {
  for (const { parent, index } of spots) {
    if (!parent.isConnected) continue;
    const next = parent.children[Math.min(index, parent.children.length - 1)];
    const near = next?.matches(FOCUSABLE) ? next : next?.querySelector(FOCUSABLE);
    // What is hidden or covered takes no focus: then something further out.
    for (const one of [near, parent.querySelector(FOCUSABLE)]) {
      (one as HTMLElement | null | undefined)?.focus();
      if (!isFocusFree()) return;
    }
  }
}

/** Remembers an element; what it answers gives it the focus, or what stands in its place by then. */
export function focusAgain(element: HTMLElement | null): () => void {
  const spots = spotsOf(element);
  return () => {
    // The person may have read on meanwhile.
    if (element?.isConnected) element.focus({ preventScroll: true });
    if (isFocusFree()) focusSuccessor(spots);
  };
}

/**
 * The primitives give the focus back in a task of its own, and on a busy machine the next keys are handled before
 * that: they find it given back already. Answers what ends this.
 */
function beforeNextKey(layer: Element, giveBack: () => void): () => void {
  const end = () => window.removeEventListener('keydown', hear, true);
  const hear = () => {
    if (layer.isConnected) return;
    end();
    if (isFocusFree()) giveBack();
  };
  window.addEventListener('keydown', hear, true);
  return end;
}

interface ReturnFocus {
  /** Called as the layer opens, before it takes the focus; fits as its `ref` as well. */
  remember: (layer: Element | null) => void;
  onCloseAutoFocus: (event: Event) => void;
}

interface ReturnFocusOptions {
  /** Gets the focus back, even when something else had it as the layer opened. */
  to?: RefObject<HTMLElement | null>;
  /** Takes the focus in place of any of that. */
  takeFocus?: () => void;
}

/**
 * Gives the focus back to where it was. The primitives only know their own trigger, and most dialogs here
 * are opened by state, without one.
 */
export function useReturnFocus(options: ReturnFocusOptions = {}): ReturnFocus {
  const latest = useRef(options);
  latest.current = options;
  const [ways] = useState((): ReturnFocus => {
    let focusLast: (() => void) | undefined;
    let stopListening: (() => void) | undefined;
    const giveBack = () => (latest.current.takeFocus ?? focusLast)?.();
    return {
      remember: (layer) => {
        if (!layer) return;
        // What the person does in the layer may remove this with its row before the layer has closed.
        focusLast = focusAgain(latest.current.to?.current ?? lastingFocus());
        stopListening = beforeNextKey(layer, giveBack);
      },
      onCloseAutoFocus: (event) => {
        event.preventDefault();
        stopListening?.();
        if (isFocusFree()) giveBack();
      },
    };
  });
  return ways;
}
