import {
  cloneElement,
  type HTMLAttributes,
  type ReactElement,
  type ReactNode,
  type SyntheticEvent,
  useEffect,
  useId,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { createPortal } from 'react-dom';
import { Kbd } from './kbd';
import { isPointerResting } from './resting-pointer';

type Side = 'top' | 'right' | 'bottom' | 'left';

export interface TooltipProps {
  label: ReactNode;
  shortcut?: string;
  side?: Side;
  align?: 'start' | 'center' | 'end';
  /** One element that accepts the event handlers of a button. */
  children: ReactElement<HTMLAttributes<HTMLElement>>;
}

const OPEN_MS = 450;
/** A tooltip opens without delay if another one has closed within this time. */
const NEXT_MS = 250;
const GAP = 6;
const EDGE = 8;
let lastClosed = 0;

function placeTip(
  target: DOMRect,
  tip: { width: number; height: number },
  view: { width: number; height: number },
  side: Side,
  align: 'start' | 'center' | 'end',
): { left: number; top: number } {
  const upright = side === 'top' || side === 'bottom';
  const along = (from: number, length: number, size: number) =>
    align === 'start' ? from : align === 'end' ? from + length - size : from + (length - size) / 2;
  const before = { top: target.top - tip.height - GAP, left: target.left - tip.width - GAP };
  const after = { top: target.bottom + GAP, left: target.right + GAP };
  // Uses the opposite side if the preferred one has no room.
  const up = side === 'top' ? before.top >= EDGE : after.top + tip.height > view.height - EDGE;
  const ahead = side === 'left' ? before.left >= EDGE : after.left + tip.width > view.width - EDGE;
  const top = upright ? (up ? before.top : after.top) : along(target.top, target.height, tip.height);
  const left = upright ? along(target.left, target.width, tip.width) : ahead ? before.left : after.left;
  const keep = (value: number, size: number, room: number) =>
    Math.max(EDGE, Math.min(value, room - size - EDGE));
  return { left: keep(left, tip.width, view.width), top: keep(top, tip.height, view.height) };
}

interface TipProps extends Omit<TooltipProps, 'children'> {
  id: string;
  target: HTMLElement;
  onClose: () => void;
}

function Tip({ id, target, label, shortcut, side = 'top', align = 'center', onClose }: TipProps) {
  const element = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const tip = element.current;
    if (!tip) return;
    let frame = 0;
    // Runs on every frame, because no event reports that a growing dialog has moved its buttons.
    const follow = () => {
      frame = requestAnimationFrame(follow);
      const view = { width: innerWidth, height: innerHeight };
      const { left, top } = placeTip(
        target.getBoundingClientRect(),
        tip.getBoundingClientRect(),
        view,
        side,
        align,
      );
      tip.style.left = `${left}px`;
      tip.style.top = `${top}px`;
    };
    follow();
    return () => cancelAnimationFrame(frame);
  });
  useEffect(() => {
    // Doesn't stop the event, because Escape is also meant for the dialog or menu around the button.
    const onKey = (event: KeyboardEvent) => event.key === 'Escape' && onClose();
    window.addEventListener('keydown', onKey, true);
    window.addEventListener('scroll', onClose, true);
    window.addEventListener('blur', onClose);
    return () => {
      window.removeEventListener('keydown', onKey, true);
      window.removeEventListener('scroll', onClose, true);
      window.removeEventListener('blur', onClose);
      lastClosed = Date.now();
    };
  }, [onClose]);
  return createPortal(
    <div ref={element} id={id} role="tooltip" className="bw-tooltip" data-state="delayed-open">
      {label}
      {shortcut && <Kbd>{shortcut}</Kbd>}
    </div>,
    document.body,
  );
}

export function Tooltip({ children, ...tip }: TooltipProps) {
  const [target, setTarget] = useState<HTMLElement | null>(null);
  const [close] = useState(() => () => setTarget(null));
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  /** True once the tooltip was opened or dismissed. It doesn't open again until the pointer has left. */
  const settled = useRef(false);
  const id = useId();
  useEffect(() => () => clearTimeout(timer.current), []);
  if (!tip.label) return children;

  const stop = () => {
    clearTimeout(timer.current);
    close();
  };
  const open = (element: HTMLElement) => {
    // No tooltip while the button's own menu or panel is open.
    if (element.getAttribute('aria-expanded') !== 'true') setTarget(element);
  };
  // Calls the child's own event handler first, then the tooltip's.
  const after =
    <E extends SyntheticEvent<HTMLElement>>(
      own: ((event: E) => void) | undefined,
      then: (event: E) => void,
    ) =>
    (event: E) => {
      own?.(event);
      then(event);
    };
  const own = children.props;
  return (
    <>
      {cloneElement(children, {
        'aria-describedby': target && tip.shortcut ? id : own['aria-describedby'],
        // Not on `pointerenter`: the button may have moved under a resting pointer.
        onPointerMove: after(own.onPointerMove, (event) => {
          if (event.pointerType === 'touch' || settled.current || isPointerResting()) return;
          settled.current = true;
          const element = event.currentTarget;
          timer.current = setTimeout(() => open(element), Date.now() - lastClosed < NEXT_MS ? 0 : OPEN_MS);
        }),
        onPointerLeave: after(own.onPointerLeave, () => {
          settled.current = false;
          stop();
        }),
        onPointerDown: after(own.onPointerDown, () => {
          settled.current = true;
          stop();
        }),
        onClick: after(own.onClick, stop),
        onFocus: after(own.onFocus, (event) => {
          if (event.currentTarget.matches(':focus-visible')) open(event.currentTarget);
        }),
        onBlur: after(own.onBlur, stop),
      })}
      {target?.isConnected && <Tip {...tip} id={id} target={target} onClose={close} />}
    </>
  );
}
