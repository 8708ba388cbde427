import type { CatBridge } from '@shared/ipc/kinds/cat';
import { type HTMLAttributes, type PointerEvent, useMemo } from 'react';

/** A shorter movement is a click. */
const DRAG_PX = 4;

/** Returns the cat's pointer handlers: a drag moves it, a click opens the conversation, a right click opens a menu. */
export function useTabPointer(bridge: CatBridge): HTMLAttributes<HTMLElement> {
  return useMemo(() => {
    let from: { x: number; y: number } | null = null;
    let dragged = false;
    const end = (clicked: boolean) => {
      if (!from) return;
      from = null;
      if (dragged) bridge.drag('end');
      else if (clicked) bridge.click();
    };
    const move = ({ screenX, screenY, buttons }: PointerEvent) => {
      if (!from) return;
      // The pointer was released outside the page, which received no event.
      if (buttons === 0) return end(false);
      if (dragged || Math.hypot(screenX - from.x, screenY - from.y) < DRAG_PX) return;
      dragged = true;
      bridge.drag('start');
    };
    return {
      onPointerDown(event) {
        const target = event.target as HTMLElement;
        const tab = target.closest('.bw-catdock-tab');
        if (event.button !== 0 || !tab || target.closest('.bw-catdock-action')) return;
        tab.setPointerCapture(event.pointerId);
        from = { x: event.screenX, y: event.screenY };
        dragged = false;
      },
      onPointerMove: move,
      onPointerUp: () => end(true),
      onPointerCancel: () => end(false),
      onContextMenu(event) {
        event.preventDefault();
        bridge.menu();
      },
    } satisfies HTMLAttributes<HTMLElement>;
  }, [bridge]);
}
