import type { IslandBridge, IslandRect } from '@shared/ipc/kinds/island';
import { useCallback, useEffect, useRef } from 'react';

/** The shape's way to a new place and size takes no longer. */
const FOLLOW_FRAMES = 30;

function boxOf(element: Element): IslandRect {
  const { left, top, right, bottom } = element.getBoundingClientRect();
  const [x, y] = [Math.floor(left), Math.floor(top)];
  return { x, y, w: Math.ceil(right) - x, h: Math.ceil(bottom) - y };
}

/** Where the shape will be, where it is now, and its buttons. */
export function islandHitRects(shape: HTMLElement, target: IslandRect): IslandRect[] {
  const buttons = [...shape.querySelectorAll('button')].filter(
    (button) => getComputedStyle(button).pointerEvents !== 'none',
  );
  return [target, ...[shape, ...buttons].map(boxOf).filter(({ w, h }) => w > 0 && h > 0)];
}

/**
 * Tells the application process where the page takes clicks, as soon as that changes: after every drawing, and in each
 * frame while the shape may move.
 */
export function useHits(bridge: IslandBridge, measure: () => IslandRect[], place: string): void {
  const last = useRef('');
  const current = useRef(measure);
  current.current = measure;
  const report = useCallback(() => {
    const rectangles = current.current();
    const text = JSON.stringify(rectangles);
    if (text === last.current) return;
    last.current = text;
    bridge.hits(rectangles);
  }, [bridge]);

  useEffect(report);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new place sets the shape in motion.
  useEffect(() => {
    let left = FOLLOW_FRAMES;
    let frame = 0;
    const follow = () => {
      report();
      left -= 1;
      if (left > 0) frame = requestAnimationFrame(follow);
    };
    follow();
    return () => cancelAnimationFrame(frame);
  }, [report, place]);
}
