import { cx } from 'bolm-ui/cx';
import { type KeyboardEvent, type PointerEvent, useEffect, useLayoutEffect, useRef, useState } from 'react';
import {
  clampWidth,
  LAYOUT_EVENT,
  type ResizeMeasure,
  readStoredWidth,
  resizeKeyStep,
  storeWidth,
  type WidthBounds,
} from './panel-widths';
import './edge-resizer.css';

export interface EdgeResizerProps {
  className?: string;
  storageKey: string;
  /** The CSS variable that holds the column's width. It is set on the parent element. */
  cssVar: string;
  /** The edge of the column at which the separator is. */
  edge: 'left' | 'right';
  measure: (container: HTMLElement) => ResizeMeasure;
  label: string;
  hint: string;
  /** The limits are measured again when this value changes. */
  layoutKey?: string | null;
}

interface Applied extends WidthBounds {
  width: number;
}

export function EdgeResizer(props: EdgeResizerProps) {
  const { className, storageKey, cssVar, edge, measure, label, hint, layoutKey } = props;
  const root = useRef<HTMLElement>(null);
  const stopDrag = useRef<(() => void) | null>(null);
  const [applied, setApplied] = useState<Applied>({ width: 0, min: 0, max: 0 });
  const container = () => root.current!.parentElement!;

  /** Clamps only the shown width. The stored one is used again once the window has room for it. */
  const sizes = () => {
    const { min, max, def, least = min, ratio } = measure(container());
    const asked = clampWidth(readStoredWidth(storageKey) ?? def, { min, max: Math.max(min, max) });
    const bounds = { min: least, max: Math.max(least, Math.round(max)) };
    return { asked, bounds, width: clampWidth(asked, bounds), ratio };
  };
  const apply = () => {
    const { asked, bounds, width } = sizes();
    container().style.setProperty(cssVar, `${asked}px`);
    setApplied((old) =>
      old.width === width && old.min === bounds.min && old.max === bounds.max ? old : { width, ...bounds },
    );
  };
  const latestApply = useRef(apply);
  latestApply.current = apply;

  // biome-ignore lint/correctness/useExhaustiveDependencies: a changed layout key means a changed layout
  useLayoutEffect(() => latestApply.current(), [storageKey, cssVar, layoutKey]);

  useEffect(() => {
    let frame = 0;
    const soon = () => {
      cancelAnimationFrame(frame);
      frame = requestAnimationFrame(() => latestApply.current());
    };
    window.addEventListener('resize', soon);
    window.addEventListener(LAYOUT_EVENT, soon);
    return () => {
      cancelAnimationFrame(frame);
      window.removeEventListener('resize', soon);
      window.removeEventListener(LAYOUT_EVENT, soon);
    };
  }, []);
  // The column may close while the person drags its edge.
  useEffect(() => () => stopDrag.current?.(), []);

  const store = (width: number | null) => {
    storeWidth(storageKey, width);
    apply();
    requestAnimationFrame(() => window.dispatchEvent(new Event(LAYOUT_EVENT)));
  };

  const drag = (down: PointerEvent<HTMLDivElement>) => {
    if (down.button !== 0) return;
    down.preventDefault();
    const handle = down.currentTarget;
    const box = container();
    handle.setPointerCapture(down.pointerId);
    handle.focus({ preventScroll: true });
    const { ratio, bounds, width: start } = sizes();
    const sign = edge === 'right' ? 1 : -1;
    let width = start;
    let frame = 0;
    const show = () => {
      frame = 0;
      box.style.setProperty(cssVar, `${width}px`);
    };
    const move = (event: globalThis.PointerEvent) => {
      width = clampWidth(start + (sign * (event.clientX - down.clientX)) / ratio, bounds);
      frame ||= requestAnimationFrame(show);
    };
    const listening = new AbortController();
    const stop = () => {
      listening.abort();
      cancelAnimationFrame(frame);
      delete box.dataset.resizing;
      delete handle.dataset.active;
      stopDrag.current = null;
    };
    const end = () => {
      stop();
      show();
      if (width !== start) store(width);
    };
    stopDrag.current = stop;
    box.dataset.resizing = '';
    handle.dataset.active = '';
    handle.addEventListener('pointermove', move, { signal: listening.signal });
    handle.addEventListener('pointerup', end, { signal: listening.signal });
    handle.addEventListener('pointercancel', end, { signal: listening.signal });
  };

  const onKeyDown = (event: KeyboardEvent) => {
    const widening = edge === 'right' ? 'ArrowRight' : 'ArrowLeft';
    const step = resizeKeyStep(event.key, event.shiftKey, applied.width, applied, widening);
    if (!step) return;
    event.preventDefault();
    store(step === 'reset' ? null : step.width);
  };

  return (
    // A landmark, because people who move between landmarks with a screen reader would otherwise miss the separator.
    <section ref={root} className={cx('edge-resizer', className)} aria-label={label}>
      {/* biome-ignore lint/a11y/useSemanticElements: an <hr> can't be moved */}
      <div
        role="separator"
        tabIndex={0}
        aria-orientation="vertical"
        aria-label={label}
        aria-valuemin={applied.min}
        aria-valuemax={applied.max}
        aria-valuenow={applied.width}
        title={hint}
        onPointerDown={drag}
        onKeyDown={onKeyDown}
        onDoubleClick={() => store(null)}
      />
    </section>
  );
}
