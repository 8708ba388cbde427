import { type RefObject, useLayoutEffect, useRef } from 'react';
import type { Field } from './use-field';

/**
 * The field grows with its text. The frame around it has an explicit height, which follows. So a key press causes a
 * layout of the field alone, not of the conversation above it.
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
    // Measured a moment later: `watch` reports the text before the element has it, and React may still have to render.
    const endText = field.watch(() => queueMicrotask(adjust));
    // With another width, the lines break elsewhere.
    const width = new ResizeObserver(() => requestAnimationFrame(adjust));
    width.observe(element);
    return () => {
      endText();
      width.disconnect();
    };
  }, [field]);
  return frame;
}
