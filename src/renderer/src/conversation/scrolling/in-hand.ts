import { hasText, isWritingIn } from '@/lib/writing';

/** A hovered or focused consent button, or the button of an open menu, since the menu moves with it. */
const AIMED_AT = '[data-consent]:is(:hover,:focus-visible),[aria-haspopup=menu][aria-expanded=true]';

const FIELD = 'input,textarea';

const messageOf = (element: Element) => element.closest('[id^="msg-"]');

/** Returns the button that the person may be about to press, otherwise the button or field that has the focus. */
export function findInHand(box: Element): Element | null {
  const { activeElement } = document;
  const isControl = box.contains(activeElement) && !activeElement?.matches('.msg');
  return box.querySelector(AIMED_AT) ?? (isControl ? activeElement : null);
}

/** Returns whether the person writes in the card of which this is a part. */
export function isWritingAt(element: Element): boolean {
  const message = messageOf(element);
  return message !== null && isWritingIn(message);
}

/** Returns whether the person is about to press this button, or writes in the card of which it is a part. */
export const isInHand = (element: Element): boolean => element.matches(AIMED_AT) || isWritingAt(element);

/** Returns whether this is a field of a card that contains text, in this field or in another one. */
export const isInFilledCard = (element: Element): boolean =>
  element.matches(FIELD) && [...(messageOf(element)?.querySelectorAll(FIELD) ?? [])].some(hasText);
