import { type RefObject, useRef, useState } from 'react';

const ROW = '.bw-lr,.ar-row,[data-row]';
/** Opens a row or its menu, or searches. A key press on any other control could change the row's record. */
const HARMLESS =
  'a[href],:is([data-row],button.bw-lr,.bw-lr-main,[aria-haspopup=menu],[data-escape=clears]):not(:disabled)';

/** Returns whether nothing has the focus. If something has it, the person has moved on, and it must stay there. */
export const isFocusFree = (): boolean => !document.activeElement || document.activeElement === document.body;

/** The elements that had the focus before a context menu opened, by the point at which it opened. */
const points = new WeakMap<Element, HTMLElement | null>();

/** Returns the element, or if it is in a menu, the one that gets the focus back once all menus have closed. */
export function lastingFocus(element = document.activeElement): HTMLElement | null {
  const menu = element?.closest('[role=menu]');
  if (!menu) return element as HTMLElement | null;
  const trigger = document.querySelector(`[aria-controls="${CSS.escape(menu.id)}"]`);
  return (trigger && points.get(trigger)) ?? lastingFocus(trigger);
}

/** The `ref` for the point at which a context menu opens. Remembers what had the focus before. */
export function noteMenuPoint(point: Element | null): void {
  if (point) points.set(point, lastingFocus());
}

interface Spot {
  parent: Element;
  index: number;
}

/** Returns the positions of an element and its ancestors in their parents. Empty if only the page had the focus. */
function spotsOf(element: Element | null): Spot[] {
  const parent = element?.parentElement;
  if (!element || !parent || element === document.body || parent === document.body) return [];
  return [{ parent, index: [...parent.children].indexOf(element) }, ...spotsOf(parent)];
}

/** Returns whether the element is the heading of a group, whose rows are in the elements after it. */
const isHeading = (element: Element) =>
  element.querySelector('h2') !== null && element.querySelector(ROW) === null;

/**
 * Makes an element that isn't a control focusable until it loses the focus. Not for longer, because a click on a row
 * must not give it the focus.
 */
export function makeFocusable(element: HTMLElement): void {
  if (element.hasAttribute('tabindex')) return;
  element.tabIndex = -1;
  element.addEventListener('blur', () => element.removeAttribute('tabindex'), { once: true });
}

/** Focuses the row that took the place of a removed one, or the row that has lost one of its controls. */
function focusSuccessor(spots: Spot[]): void {
  for (const { parent, index } of spots) {
    if (!parent.isConnected) continue;
    const after = parent.children[index];
    const next = after && isHeading(after) ? (after.nextElementSibling ?? after) : after;
    const near = next ?? parent.lastElementChild ?? parent;
    const row = near.closest(ROW) ?? [...near.querySelectorAll(ROW)].at(next ? 0 : -1) ?? near;
    const control = row.matches(HARMLESS) ? row : row.querySelector(HARMLESS);
    (control as HTMLElement | null)?.focus({ preventScroll: true });
    if (!isFocusFree()) return;
    // The row itself, or if it is a control, the element around it.
    const text = ((row as HTMLElement).tabIndex < 0 ? row : parent) as HTMLElement;
    makeFocusable(text);
    text.focus({ preventScroll: true });
    // A hidden element can't take the focus. The next one to try is further out.
    if (!isFocusFree()) return;
  }
}

/** Remembers an element. The returned function focuses it again, or the element that has taken its place. */
export function focusAgain(element: HTMLElement | null): () => void {
  const spots = spotsOf(element);
  return () => {
    // Without scrolling, because the person may have scrolled on.
    if (element?.isConnected) element.focus({ preventScroll: true });
    if (!isFocusFree()) return;
    // It is disabled during its request. The app waits for controls that lose the focus in this way.
    if (element?.isConnected && element.matches(':disabled'))
      element.dispatchEvent(new FocusEvent('focusout', { bubbles: true }));
    else focusSuccessor(spots);
  };
}

/**
 * Moves the focus back before the next key press is handled. Radix does this only in a later task, which can be too
 * late on a busy machine. Returns the unsubscribe function.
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
  /** Call this when the layer opens, before it takes the focus, or use it as the layer's `ref`. */
  remember: (layer: Element | null) => void;
  onCloseAutoFocus: (event: Event) => void;
}

interface ReturnFocusOptions {
  /** The element to focus after the layer has closed, instead of the one that had the focus before. */
  to?: RefObject<HTMLElement | null>;
  /** Sets the focus after the layer has closed, instead of returning it to an element. */
  takeFocus?: () => void;
}

/**
 * Moves the focus back to the element that had it before a layer opened. Radix only knows its own triggers, and most
 * dialogs here are opened by state, without one.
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
        // Stored now, because an action in the layer may remove the element before the layer has closed.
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
