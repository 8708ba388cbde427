import { type HTMLAttributes, type PointerEvent, useEffect, useRef } from 'react';

export interface Drag {
  start(): void;
  move(bubble: HTMLElement, to: { x: number; y: number }): void;
  end(): void;
}

/**
 * Returns the handlers with which the person drags a bubble by its head. A drag also ends when the bubble disappears,
 * because the window takes every click on the screen until then.
 */
export function useDrag(drag: Drag): HTMLAttributes<HTMLElement> {
  const latest = useRef(drag);
  latest.current = drag;
  const grip = useRef<{ bubble: HTMLElement; x: number; y: number } | null>(null);

  const end = useRef(() => {
    if (!grip.current) return;
    delete grip.current.bubble.dataset.dragged;
    grip.current = null;
    latest.current.end();
  }).current;
  useEffect(() => end, [end]);

  return {
    onPointerDown(event: PointerEvent<HTMLElement>) {
      const bubble = event.currentTarget.parentElement;
      if (!bubble || event.button !== 0 || (event.target as HTMLElement).closest('button')) return;
      event.currentTarget.setPointerCapture(event.pointerId);
      const { offsetLeft: left, offsetTop: top } = bubble;
      grip.current = { bubble, x: event.clientX - left, y: event.clientY - top };
      bubble.dataset.dragged = '';
      latest.current.start();
    },
    onPointerMove({ buttons, clientX, clientY }) {
      if (!grip.current) return;
      const { bubble, x, y } = grip.current;
      // The pointer was released outside the page, which received no event.
      if (buttons === 0) end();
      else latest.current.move(bubble, { x: clientX - x, y: clientY - y });
    },
    onPointerUp: end,
    onPointerCancel: end,
    onLostPointerCapture: end,
  };
}
