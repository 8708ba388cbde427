import { type KeyboardEvent, type PointerEvent, type RefObject, useEffect, useRef } from 'react';
import { isMacPlatform } from '@/ui/platform';
import { type Size, toRemote } from './geometry';
import { isPasteShortcut, keyMessage } from './keys';
import type { RemotePointer } from './pointer';

const PASTE_LIMIT = 4000;
/** How long the browser may take to hand over what is pasted. */
const PASTE_WAIT_MS = 80;

interface StageInput {
  stage: RefObject<HTMLElement | null>;
  remote: Size;
  /** This person operates the screen. */
  active: boolean;
  pointer: RemotePointer;
  send: (message: object) => void;
  /** Someone pressed without being in control. */
  onRefused: () => void;
}

/** Mouse, wheel, keys and pasted text on their way to the remote screen. */
export function useStageInput({ stage, remote, active, pointer, send, onRefused }: StageInput) {
  const { width, height } = remote;
  const paste = useRef<ReturnType<typeof setTimeout>>(undefined);

  const pointOf = (event: { clientX: number; clientY: number }) => {
    const box = stage.current?.getBoundingClientRect();
    if (!box) return null;
    return toRemote({ x: event.clientX - box.left, y: event.clientY - box.top }, box, remote);
  };

  // Listens by itself: the page's own listeners may not hold the page still.
  useEffect(() => {
    const element = stage.current;
    if (!active || !element) return;
    const onWheel = (event: WheelEvent) => {
      const box = element.getBoundingClientRect();
      const at = toRemote({ x: event.clientX - box.left, y: event.clientY - box.top }, box, {
        width,
        height,
      });
      if (!at) return;
      event.preventDefault();
      pointer.scroll(at, event);
    };
    const onPaste = (event: ClipboardEvent) => {
      event.preventDefault();
      clearTimeout(paste.current);
      const text = event.clipboardData?.getData('text/plain');
      if (text) send({ type: 'text', text: text.slice(0, PASTE_LIMIT) });
      else send({ type: 'key', keys: 'ctrl+v' });
    };
    element.addEventListener('wheel', onWheel, { passive: false });
    element.addEventListener('paste', onPaste);
    return () => {
      element.removeEventListener('wheel', onWheel);
      element.removeEventListener('paste', onPaste);
      clearTimeout(paste.current);
    };
  }, [active, stage, width, height, pointer, send]);

  const letGo = () => active && pointer.letGo();
  return {
    onPointerDown: (event: PointerEvent) => {
      stage.current?.focus({ preventScroll: true });
      if (!active) return onRefused();
      const at = pointOf(event);
      if (!at) return;
      event.preventDefault();
      event.currentTarget.setPointerCapture(event.pointerId);
      pointer.down(at, event.button);
    },
    onPointerUp: (event: PointerEvent) => active && pointer.up(pointOf(event)),
    onPointerCancel: letGo,
    onLostPointerCapture: letGo,
    onPointerMove: (event: PointerEvent) => {
      const at = active && pointOf(event);
      if (at) pointer.move(at);
    },
    onKeyDown: (event: KeyboardEvent) => {
      if (!active || event.nativeEvent.isComposing) return;
      if (isPasteShortcut(event, isMacPlatform())) {
        // The browser hands over the text by itself, without the page being allowed to read the clipboard.
        clearTimeout(paste.current);
        paste.current = setTimeout(() => send({ type: 'key', keys: 'ctrl+v' }), PASTE_WAIT_MS);
        event.stopPropagation();
        return;
      }
      const message = keyMessage(event.nativeEvent, isMacPlatform());
      if (!message) return;
      event.preventDefault();
      event.stopPropagation();
      send(message);
    },
    onContextMenu: (event: { preventDefault: () => void }) => event.preventDefault(),
  };
}
