import { isWritingIn } from '@/lib/writing';

/** A hovered or focused consent button, or the button of an open menu, since the menu moves with it. */
const AIMED_AT = '[data-consent]:is(:hover,:focus-visible),[aria-haspopup=menu][aria-expanded=true]';

/** Returns the button that the person may be about to press, otherwise the element that has the focus. */
export function findInHand(box: Element): Element | null {
  const { activeElement } = document;
  return box.querySelector(AIMED_AT) ?? (box.contains(activeElement) ? activeElement : null);
}

/** Returns whether the person is about to press this button, or writes in the card of which it is a part. */
export function isInHand(element: Element): boolean {
  const message = element.closest('[id^="msg-"]');
  return element.matches(AIMED_AT) || (message !== null && isWritingIn(message));
}
