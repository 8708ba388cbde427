import { isLayerOpen } from 'bolm-ui/open-layer';

/** A field of its own little form goes with Escape, written in or not. */
const closesItself = (target: Element) => target.matches('[data-escape="closes"]');
/** A search field empties itself first, and a chart drops the value that was picked. */
const clearsItself = (target: Element) => closesItself(target) || target.matches('[data-escape="clears"]');

function hasToClear(target: EventTarget | null): boolean {
  if (target instanceof Element && closesItself(target)) return true;
  if (target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement) return target.value !== '';
  if (!(target instanceof HTMLElement)) return false;
  return clearsItself(target) || (target.isContentEditable && target.textContent?.trim() !== '');
}

/**
 * Escape is meant for the view itself: nothing nearer to the person could want it. `view` is given by one that
 * asks about unsaved texts: written text in its own fields doesn't hold the key back.
 */
export function isFreeEscape(event: KeyboardEvent, view?: Element | null): boolean {
  const { target } = event;
  const own = target instanceof Element && view?.contains(target) && !clearsItself(target);
  return (
    event.key === 'Escape' &&
    !(event.metaKey || event.ctrlKey || event.altKey) &&
    !event.defaultPrevented &&
    !isLayerOpen() &&
    (own || !hasToClear(target))
  );
}
