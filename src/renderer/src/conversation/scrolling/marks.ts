/**
 * An edge of an element, and its distance from the window's upper edge. It isn't measured from the list, because a
 * notice above the list moves the list, but not its text.
 */
export interface Mark {
  element: Element;
  edge: 'top' | 'bottom';
  offset: number;
}

const offsetOf = (element: Element, edge: Mark['edge']) => element.getBoundingClientRect()[edge];

export const markOf = (element: Element, edge: Mark['edge'] = 'top'): Mark => ({
  element,
  edge,
  offset: offsetOf(element, edge),
});

/** Returns how far the edge is now below its noted place. */
export const movedBy = ({ element, edge, offset }: Mark): number => offsetOf(element, edge) - offset;
