import { type RefObject, useLayoutEffect, useRef } from 'react';
import type { Field } from './use-field';

/**
 * The field grows with its text. The frame around it has a height of its own, which follows: so a key lays out the
 * field alone, not the conversation above it.
 */
export function useFieldFrame(field: Field): RefObject<HTMLDivElement | null> {
  const frame = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const [box, element] = [frame.current, field.ref.current];
    if (!box || !element) return;
    let height = 0;
    const adjust = () => {
      const next = element.offsetHeight;
      if (next === height) return;
      height = next;
      box.style.height = `${next}px`;
    };
    adjust();
    // The text is told before the element has it, and React may still have something to draw.
    const endText = field.watch(() => queueMicrotask(adjust));
    // Another width breaks the lines elsewhere.
    const width = new ResizeObserver(() => requestAnimationFrame(adjust));
    width.observe(element);
    return () => {
      endText();
      width.disconnect();
    };
  }, [field]);
  return frame;
}
