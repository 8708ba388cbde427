/*
 * Shows one step of a tour as a card above the dimmed page, with holes in the shade around the
 * marked areas. The card is first rendered hidden so that it can be measured, then `placeCard`
 * finds its position, and only then does it take the focus. It keeps the focus until it is
 * unmounted and then gives it back. The caller owns the progress: it passes `index` and reacts to
 * the callbacks.
 */
import { type ReactNode, useEffect, useId, useLayoutEffect, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import { Button } from './button';
import { layerOf } from './open-layer';

type Side = 'top' | 'right' | 'bottom' | 'left';
type Box = Pick<DOMRect, 'left' | 'top' | 'width' | 'height'>;

interface CoachMarkProps {
  /** The area that the card explains. Without one, the card is in the middle of the window. */
  target: Box | null;
  /** The areas to highlight instead of `target`, if it consists of several elements. */
  spots?: readonly Box[];
  art?: ReactNode;
  title: ReactNode;
  children: ReactNode;
  /**
   * Counts from 0. The first step has no way back, and the step `total - 1` shows `done` instead
   * of `next`.
   */
  index: number;
  total: number;
  side?: Side;
  labels: { next: string; back: string; skip: string; done: string; step: string; dialog: string };
  /**
   * Also called by the `done` button of the last step, so the caller has to end the tour there.
   */
  onNext: () => void;
  onBack: () => void;
  onSkip: () => void;
}

/**
 * Pixels between the target and the card. `EDGE` is the least distance from the card to the
 * window's edge, and `HALO` widens a highlighted area on each side.
 */
const GAP = 14;
const EDGE = 12;
const HALO = 6;

/** Returns the card's position inside the window: on the preferred side of the target, or on another one with room. */
function placeCard(
  target: Box | null,
  card: { width: number; height: number },
  view: { width: number; height: number },
  wished: Side = 'bottom',
): { left: number; top: number } {
  // Moves a position into the window. With a room of 1000 and a size of 300, 900 becomes 688. If
  // the card is larger than the window, `Math.max` wins and its start stays visible.
  const keep = (value: number, size: number, room: number) =>
    Math.max(EDGE, Math.min(value, room - size - EDGE));
  if (!target) return { left: (view.width - card.width) / 2, top: (view.height - card.height) / 2 };
  const right = target.left + target.width;
  const bottom = target.top + target.height;
  // What is left on each side once the card is there. Negative if it doesn't fit.
  const room: Record<Side, number> = {
    top: target.top - card.height,
    bottom: view.height - bottom - card.height,
    left: target.left - card.width,
    right: view.width - right - card.width,
  };
  const sides: Side[] = [wished, 'bottom', 'top', 'right', 'left'];
  // A side needs 26 pixels to spare. In a window 800 high, with a target at 700 that is 40 high
  // and a card of 200, `bottom` has -140 and `top` has 500, so the card goes above, at 486. If no
  // side has room, the wished one is used and `keep` may push the card over the target.
  const side = sides.find((each) => room[each] >= GAP + EDGE) ?? wished;
  const left = {
    left: target.left - card.width - GAP,
    right: right + GAP,
    top: target.left,
    bottom: target.left,
  };
  const top = {
    top: target.top - card.height - GAP,
    bottom: bottom + GAP,
    left: target.top,
    right: target.top,
  };
  return { left: keep(left[side], card.width, view.width), top: keep(top[side], card.height, view.height) };
}

/** One step of a tour: dims the window around the target and explains it. */
export function CoachMark(props: CoachMarkProps) {
  const {
    target,
    spots = [],
    art,
    title,
    children,
    index,
    total,
    side,
    labels,
    onNext,
    onBack,
    onSkip,
  } = props;
  const card = useRef<HTMLDivElement>(null);
  const [place, setPlace] = useState<{ left: number; top: number } | null>(null);
  const mask = useId();
  // `spots` only change the highlight; the card is still placed by `target`. If there is neither,
  // the whole window is dimmed.
  const marked = spots.length ? spots : target ? [target] : [];
  const last = index === total - 1;

  // biome-ignore lint/correctness/useExhaustiveDependencies: the card's height depends on its text
  useLayoutEffect(() => {
    // Runs before the browser paints, so the card isn't seen in a wrong place. `visibility:
    // hidden` keeps its size measurable.
    const box = card.current?.getBoundingClientRect();
    if (box) setPlace(placeCard(target, box, { width: innerWidth, height: innerHeight }, side));
  }, [target, side, title, children]);

  // A boolean, so that the effect below doesn't run again, and move the focus, each time the card
  // gets a new position. It has to wait for the first one because a hidden button can't be
  // focused.
  const placed = place !== null;
  useEffect(() => {
    if (!placed) return;
    let before = document.activeElement as HTMLElement | null;
    const take = () => card.current?.querySelector<HTMLElement>('[data-variant=primary]')?.focus();
    // Behind the tour, a channel that has just loaded may take the focus. The card takes it back until the tour ends.
    const keep = ({ target }: FocusEvent) => {
      if (!(target instanceof HTMLElement) || layerOf(target)) return;
      // When the tour ends, the focus goes to the element that last asked for it, not to the one
      // from before the tour.
      before = target;
      take();
    };
    take();
    document.addEventListener('focusin', keep);
    return () => {
      // Comes first, so that `keep` doesn't react to the focus being given back.
      document.removeEventListener('focusin', keep);
      before?.focus?.();
    };
  }, [placed]);

  // In the mask, white keeps the shade, and the rectangles without a fill are black by default and
  // cut the holes. The spans lie on the same areas: a box at 100 with a width of 50 gives 94 and
  // 62.
  return createPortal(
    <div className="bw-tour">
      <svg aria-hidden>
        <mask id={mask}>
          <rect width="100%" height="100%" fill="#fff" />
          {marked.map((box, i) => (
            <rect
              key={i}
              x={box.left - HALO}
              y={box.top - HALO}
              width={box.width + 2 * HALO}
              height={box.height + 2 * HALO}
              rx={12}
            />
          ))}
        </mask>
        <rect className="bw-tour-shade" width="100%" height="100%" mask={`url(#${mask})`} />
      </svg>
      {marked.map((box, i) => (
        <span
          key={i}
          className="bw-tour-hole"
          style={{
            left: box.left - HALO,
            top: box.top - HALO,
            width: box.width + 2 * HALO,
            height: box.height + 2 * HALO,
          }}
        />
      ))}
      <div
        ref={card}
        className="bw-tour-card"
        role="dialog"
        aria-modal
        aria-label={labels.dialog}
        tabIndex={-1}
        style={place ?? { visibility: 'hidden' }}
        onKeyDown={(event) => {
          // Other keys, and the left arrow on the first step, find nothing here and keep their
          // usual effect.
          const run = { Escape: onSkip, ArrowRight: onNext, ArrowLeft: index > 0 ? onBack : undefined }[
            event.key
          ];
          if (run) {
            event.preventDefault();
            // React events also bubble from a portal to the component's parents, which could act
            // on the same key.
            event.stopPropagation();
            run();
          }
          if (event.key !== 'Tab') return;
          // Tab goes round the card's buttons and can't leave for the page behind it.
          const buttons = [...event.currentTarget.querySelectorAll('button')];
          const at = buttons.indexOf(document.activeElement as HTMLButtonElement);
          // Adding the length keeps the index from being negative: with three buttons, Shift+Tab
          // on the first gives 2, the last.
          const next = buttons[(at + (event.shiftKey ? -1 : 1) + buttons.length) % buttons.length];
          event.preventDefault();
          next?.focus();
        }}
      >
        <div className="bw-tour-head" aria-live="polite">
          {art}
          {title}
        </div>
        <div className="bw-tour-body" aria-live="polite">
          {children}
        </div>
        <div className="bw-tour-foot">
          <span className="bw-tour-step">{labels.step}</span>
          {!last && (
            <Button size="sm" variant="ghost" onClick={onSkip}>
              {labels.skip}
            </Button>
          )}
          {index > 0 && (
            <Button size="sm" onClick={onBack}>
              {labels.back}
            </Button>
          )}
          <Button size="sm" variant="primary" onClick={onNext}>
            {last ? labels.done : labels.next}
          </Button>
        </div>
      </div>
    </div>,
    document.body,
  );
}
