import type { CatBridge } from '@shared/ipc/kinds/cat';
import { type HTMLAttributes, type PointerEvent, useMemo } from 'react';

/** Less is a click. */
const DRAG_PX = 4;

/** A press on the tab drags the cat, or opens the conversation; a right click opens its menu. */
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
      // The release happened where this page could not hear it.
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
