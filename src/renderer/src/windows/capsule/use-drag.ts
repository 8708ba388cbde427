import type { OverlayBridge } from '@shared/ipc/kinds/capsule';
import { type HTMLAttributes, type PointerEvent, useMemo } from 'react';

/** A shorter movement is a click. The application process, which moves the window, uses the same limit. */
const CLICK_PX = 4;
const DOUBLE_CLICK_MS = 500;
const FIXED = ':is(button, .ov-list, .ov-answer)';

/** Distinguishes clicks on the capsule from drags. A drag can't start on a button, except on the minimized capsule. */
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
      // The pointer was released outside the page, which received no event.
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
        // The capsule changes its shape under the pointer, so the second click of a double click could stop an agent.
        // The browser's click count in `detail` doesn't reveal a double click here, because the window moves too.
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
