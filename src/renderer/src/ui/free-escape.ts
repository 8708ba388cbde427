import { isLayerOpen } from 'bolm-ui/open-layer';

/** Returns whether the field belongs to a small form that Escape closes, even if the field contains text. */
const closesItself = (target: Element) => target.matches('[data-escape="closes"]');
/** Returns whether Escape acts on the element itself, such as by clearing a search field or a chart's selection. */
const clearsItself = (target: Element) => closesItself(target) || target.matches('[data-escape="clears"]');

function hasToClear(target: EventTarget | null): boolean {
  if (target instanceof Element && closesItself(target)) return true;
  if (target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement) return target.value !== '';
  if (!(target instanceof HTMLElement)) return false;
  return clearsItself(target) || (target.isContentEditable && target.textContent?.trim() !== '');
}

/**
 * Returns whether Escape is meant for the whole view and not for an open layer or a field with text. A view that asks
 * about unsaved text passes itself as `view`. Text in its own fields then doesn't matter.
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
