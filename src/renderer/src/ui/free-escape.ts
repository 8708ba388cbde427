import { isLayerOpen } from 'bolm-ui/open-layer';

function holdsText(target: EventTarget | null): boolean {
  if (target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement) return target.value !== '';
  return target instanceof HTMLElement && target.isContentEditable && target.textContent?.trim() !== '';
}

/** Escape is meant for the view itself: nothing nearer to the person could want it. */
export const isFreeEscape = (event: KeyboardEvent): boolean =>
  event.key === 'Escape' &&
  !(event.metaKey || event.ctrlKey || event.altKey) &&
  !event.defaultPrevented &&
  !event.isComposing &&
  !isLayerOpen() &&
  !holdsText(event.target);
