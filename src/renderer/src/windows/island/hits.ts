import type { IslandBridge, IslandRect } from '@shared/ipc/kinds/island';
import { useCallback, useEffect, useRef } from 'react';

/** How many frames to follow the shape after it starts to move. */
const FOLLOW_FRAMES = 30;

function boxOf(element: Element): IslandRect {
  const { left, top, right, bottom } = element.getBoundingClientRect();
  const [x, y] = [Math.floor(left), Math.floor(top)];
  return { x, y, w: Math.ceil(right) - x, h: Math.ceil(bottom) - y };
}

/** Returns the areas that take clicks: the shape's final area, its current one, and its buttons. */
export function islandHitRects(shape: HTMLElement, target: IslandRect): IslandRect[] {
  const buttons = [...shape.querySelectorAll('button')].filter(
    (button) => getComputedStyle(button).pointerEvents !== 'none',
  );
  return [target, ...[shape, ...buttons].map(boxOf).filter(({ w, h }) => w > 0 && h > 0)];
}

/**
 * Reports the clickable areas to the application process when they change. It checks after every render, and in each
 * frame while the shape may be moving.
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
  // biome-ignore lint/correctness/useExhaustiveDependencies: the shape starts to move when its place changes.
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
