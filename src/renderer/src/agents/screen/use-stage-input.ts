import { type KeyboardEvent, type PointerEvent, type RefObject, useEffect, useRef } from 'react';
import { isMacPlatform } from '@/ui/platform';
import { type Size, toRemote } from './geometry';
import { isPasteShortcut, keyMessage } from './keys';
import type { RemotePointer } from './pointer';

const PASTE_LIMIT = 4000;
/** How long to wait for the browser's paste event after its shortcut. */
const PASTE_WAIT_MS = 80;

interface StageInput {
  stage: RefObject<HTMLElement | null>;
  remote: Size;
  /** Whether this person controls the screen. */
  active: boolean;
  pointer: RemotePointer;
  send: (message: object) => void;
  /** Called when the person clicks on the screen without having control. */
  onRefused: () => void;
}

/** Sends mouse, wheel and key events and pasted text to the remote screen. */
export function useStageInput({ stage, remote, active, pointer, send, onRefused }: StageInput) {
  const { width, height } = remote;
  const paste = useRef<ReturnType<typeof setTimeout>>(undefined);

  const pointOf = (event: { clientX: number; clientY: number }) => {
    const box = stage.current?.getBoundingClientRect();
    if (!box) return null;
    return toRemote({ x: event.clientX - box.left, y: event.clientY - box.top }, box, remote);
  };

  // React's own wheel listeners are passive, so they can't prevent the page from scrolling.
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
        // Wait for the paste event: it contains the text, and needs no permission to read the clipboard. If none follows,
        // send Ctrl+V.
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
