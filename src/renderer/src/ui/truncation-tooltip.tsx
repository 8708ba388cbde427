import { isPointerResting } from 'bolm-ui/resting-pointer';
import { useEffect, useState } from 'react';
import { createPortal } from 'react-dom';

interface TruncationTip {
  text: string;
  x: number;
  y: number;
  below: boolean;
}

const DELAY_MS = 400;
const DEPTH = 4;
const WIDTH = 260;
const EDGE = 8;
const GAP = 6;
/** The pixels needed above a line to show the tooltip there. With less room, it appears below the line. */
const ROOM_ABOVE = 60;

function isCutOff(element: HTMLElement): boolean {
  const wider = element.scrollWidth > element.clientWidth + 1;
  const higher = element.scrollHeight > element.clientHeight + 1;
  if (!wider && !higher) return false;
  const style = getComputedStyle(element);
  if (wider && style.textOverflow === 'ellipsis') return true;
  return higher && style.webkitLineClamp !== 'none' && style.webkitLineClamp !== '';
}

function truncatedElement(target: EventTarget | null): HTMLElement | null {
  let element = target instanceof HTMLElement ? target : null;
  for (let depth = 0; element && depth < DEPTH; depth++, element = element.parentElement) {
    // An element with a `title` already has a tooltip.
    if (element.hasAttribute('title')) return null;
    if (isCutOff(element)) return element;
  }
  return null;
}

function tipFor(element: HTMLElement): TruncationTip | null {
  // biome-ignore lint/performance/useDomNodeTextContent: the text as it is shown, with its line breaks
  const text = element.innerText.trim();
  if (!text) return null;
  const box = element.getBoundingClientRect();
  const below = box.top < ROOM_ABOVE;
  return {
    text,
    x: Math.max(EDGE, Math.min(box.left, innerWidth - WIDTH - EDGE)),
    y: below ? box.bottom + GAP : box.top - GAP,
    below,
  };
}

/** Shows the full text of any line that CSS has truncated. Rendered once for the whole page. */
export function TruncationTooltip() {
  const [tip, setTip] = useState<TruncationTip | null>(null);

  useEffect(() => {
    let current: HTMLElement | null = null;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const hide = () => {
      clearTimeout(timer);
      current = null;
      setTip(null);
    };
    const show = (element: HTMLElement) => {
      clearTimeout(timer);
      setTip(null);
      current = element;
      timer = setTimeout(() => {
        if (current === element && element.isConnected) setTip(tipFor(element));
      }, DELAY_MS);
    };
    let pointed: EventTarget | null = null;
    const onOver = (event: Event) => {
      pointed = null;
      if (current && truncatedElement(event.target) !== current) hide();
    };
    // Not on `pointerover`, which is also sent when a line moves under a resting pointer.
    const onMove = ({ target }: Event) => {
      if (target === pointed || isPointerResting()) return;
      pointed = target;
      const element = truncatedElement(target);
      if (element && element !== current) show(element);
    };
    const onFocus = ({ target }: Event) => {
      // Only for focus by keyboard. A click also sets the focus, but hides the tooltip.
      const element = (target as Element).matches(':focus-visible') ? truncatedElement(target) : null;
      if (element) show(element);
    };
    document.addEventListener('pointerover', onOver, true);
    document.addEventListener('pointermove', onMove, true);
    document.addEventListener('focusin', onFocus, true);
    document.addEventListener('pointerdown', hide, true);
    document.addEventListener('scroll', hide, true);
    window.addEventListener('blur', hide);
    return () => {
      clearTimeout(timer);
      document.removeEventListener('pointerover', onOver, true);
      document.removeEventListener('pointermove', onMove, true);
      document.removeEventListener('focusin', onFocus, true);
      document.removeEventListener('pointerdown', hide, true);
      document.removeEventListener('scroll', hide, true);
      window.removeEventListener('blur', hide);
    };
  }, []);

  if (!tip) return null;
  return createPortal(
    <div
      className="bw-tooltip d1-trunc-tip"
      role="tooltip"
      data-state="delayed-open"
      style={{ left: tip.x, top: tip.y, maxWidth: WIDTH, translate: tip.below ? undefined : '0 -100%' }}
    >
      {tip.text}
    </div>,
    document.body,
  );
}
