import { type RefObject, useLayoutEffect, useState } from 'react';

/** Returns whether an element is wider than `threshold` pixels. Measured before the first paint and on each resize. */
export function useIsWide(element: RefObject<HTMLElement | null>, threshold = 820): boolean {
  const [wide, setWide] = useState(true);
  useLayoutEffect(() => {
    const target = element.current;
    if (!target) return;
    const measure = () => setWide(target.clientWidth > threshold);
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(target);
    return () => observer.disconnect();
  }, [element, threshold]);
  return wide;
}
