import type { TextKey } from '@/lib/texts/translate';

export type TourStep = 'context' | 'search' | 'channels' | 'composer';

/** The steps in their order. Each points at the elements that have its name in `data-tour`. */
const TOUR_STEPS: readonly TourStep[] = ['context', 'search', 'channels', 'composer'];

export const TOUR_SIDES = {
  context: 'right',
  search: 'right',
  channels: 'right',
  composer: 'top',
} as const satisfies Record<TourStep, string>;

export const stepTitle = (step: TourStep): TextKey => `tour.${step}.title`;
export const stepBody = (step: TourStep, hasMicrophone: boolean): TextKey =>
  step === 'composer' && !hasMicrophone ? 'tour.composer.bodyNoMic' : `tour.${step}.body`;

const OWN_LAYER = '.bw-tour';

const tourTargetElements = (step: TourStep): Element[] =>
  [...document.querySelectorAll(`[data-tour="${step}"]`)].filter(
    (element) => !element.closest(OWN_LAYER) && element.getClientRects().length > 0,
  );

export interface TourTarget {
  /** Encloses all elements that the step points at. */
  box: DOMRect;
  /** The box of each element, if there are several. */
  spots: DOMRect[];
}

/** Returns null if the step's target is missing or outside the window. */
export function visibleTourTarget(step: TourStep): TourTarget | null {
  const boxes = tourTargetElements(step).map((element) => element.getBoundingClientRect());
  if (boxes.length === 0) return null;
  const left = Math.min(...boxes.map((box) => box.left));
  const top = Math.min(...boxes.map((box) => box.top));
  const right = Math.max(...boxes.map((box) => box.right));
  const bottom = Math.max(...boxes.map((box) => box.bottom));
  if (left >= innerWidth || top >= innerHeight || right <= 0 || bottom <= 0) return null;
  return { box: new DOMRect(left, top, right - left, bottom - top), spots: boxes.length > 1 ? boxes : [] };
}

export const usableTourSteps = (): TourStep[] =>
  TOUR_STEPS.filter((step) => visibleTourTarget(step) !== null);

/** Returns whether the start screen, a dialog or a menu covers the page. */
export function overlayOpen(): boolean {
  if (document.documentElement.dataset.boot) return true;
  const layers = document.querySelectorAll('[role=dialog],[role=alertdialog],[role=menu]');
  return [...layers].some((layer) => !layer.closest(OWN_LAYER));
}
