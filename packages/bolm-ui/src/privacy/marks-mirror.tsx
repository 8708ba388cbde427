import { type Ref, type RefObject, useImperativeHandle } from 'react';
import { useFieldScroll } from '../field-scroll';
import type { PseudonymSpan } from './spans';

export interface MarksMirrorHandle {
  /** Returns the mark at a point in window coordinates. */
  at: (x: number, y: number) => PseudonymSpan | undefined;
}

export interface MarksMirrorProps {
  fieldRef: RefObject<HTMLTextAreaElement | null>;
  /** The field's current text. */
  text: string;
  /** Sorted by position, without overlaps. */
  spans: readonly PseudonymSpan[];
  ref?: Ref<MarksMirrorHandle>;
}

/** Highlights what the AI won't read. It is behind the text field and must have the same font and wrapping. */
export function MarksMirror({ fieldRef, text, spans, ref }: MarksMirrorProps) {
  const box = useFieldScroll(fieldRef);
  useImperativeHandle(ref, () => ({
    at(x, y) {
      const holds = ({ left, right, top, bottom }: DOMRect) =>
        x >= left && x <= right && y >= top && y <= bottom;
      const marks = [...(box.current?.querySelectorAll('mark') ?? [])];
      return spans[marks.findIndex((mark) => [...mark.getClientRects()].some(holds))];
    },
  }));

  let at = 0;
  return (
    <div ref={box} className="bw-marks-mirror bw-scroll" aria-hidden>
      {spans.map(({ start, end }, i) => {
        const before = text.slice(at, start);
        at = end;
        return (
          <span key={i}>
            {before}
            <mark>{text.slice(start, end)}</mark>
          </span>
        );
      })}
      {text.slice(at)}
      {text.endsWith('\n') && ' '}
    </div>
  );
}
