import type { OverlayBridge } from '@shared/ipc/kinds/capsule';
import { type HTMLAttributes, type PointerEvent, useMemo } from 'react';

/** As in the application process, which moves the window: less is a click. */
const CLICK_PX = 4;
const FIXED = ':is(button, .ov-list, .ov-answer)';

/** A press on the capsule drags it, or clicks. Its buttons only click, but for the pill, which does both. */
export function useDrag(bridge: OverlayBridge, clicked: () => void): HTMLAttributes<HTMLElement> {
  const handlers = useMemo(() => {
    let from: { x: number; y: number } | null = null;
    let moved = false;
    const end = () => {
      if (from) bridge.drag('end');
      from = null;
    };
    const follow = (event: PointerEvent) => {
      if (!from) return;
      moved ||= Math.hypot(event.screenX - from.x, event.screenY - from.y) >= CLICK_PX;
      // The release happened where this page could not hear it.
      if (event.buttons === 0) end();
    };
    return {
      onPointerDown(event) {
        const target = event.target as HTMLElement;
        if (event.button !== 0 || target.closest(`${FIXED}:not(.ov-pill)`)) return;
        target.setPointerCapture(event.pointerId);
        from = { x: event.screenX, y: event.screenY };
        moved = false;
        bridge.drag('start');
      },
      onPointerMove: follow,
      onPointerUp(event) {
        follow(event);
        end();
      },
      onPointerCancel: end,
      onLostPointerCapture: end,
      onClickCapture(event) {
        if (moved) event.stopPropagation();
        moved = false;
      },
    } satisfies HTMLAttributes<HTMLElement>;
  }, [bridge]);
  return {
    ...handlers,
    onClick: (event) => (event.target as HTMLElement).closest(FIXED) || clicked(),
  };
}
