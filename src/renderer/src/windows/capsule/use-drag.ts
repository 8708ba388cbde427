import type { OverlayBridge } from '@shared/ipc/kinds/capsule';
import { type HTMLAttributes, type PointerEvent, useMemo } from 'react';

/** As in the application process, which moves the window: less is a click. */
const CLICK_PX = 4;
const DOUBLE_CLICK_MS = 500;
const FIXED = ':is(button, .ov-list, .ov-answer)';

/** A press on the capsule drags it, or clicks. Its buttons only click, but for the pill, which does both. */
export function useDrag(bridge: OverlayBridge, clicked: () => void): HTMLAttributes<HTMLElement> {
  const handlers = useMemo(() => {
    let from: { x: number; y: number } | null = null;
    let moved = false;
    let acted = { at: Number.NEGATIVE_INFINITY, x: 0, y: 0 };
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
        const { detail, timeStamp: at, screenX: x, screenY: y } = event;
        const isSame = at - acted.at < DOUBLE_CLICK_MS && Math.hypot(x - acted.x, y - acted.y) < CLICK_PX;
        // The capsule changes its form under the pointer: the second half of a double click could stop an agent. The
        // window moves too, so that the system doesn't count them as one.
        if (moved || (detail > 0 && isSame)) event.stopPropagation();
        else acted = { at, x, y };
        moved = false;
      },
    } satisfies HTMLAttributes<HTMLElement>;
  }, [bridge]);
  return {
    ...handlers,
    onClick: (event) => (event.target as HTMLElement).closest(FIXED) || clicked(),
  };
}
