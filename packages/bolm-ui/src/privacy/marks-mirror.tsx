import { type Ref, type RefObject, useImperativeHandle } from 'react';
import { useFieldScroll } from '../field-scroll';
import type { PseudonymSpan } from './spans';

export interface MarksMirrorHandle {
  /** The mark at a point of the window. */
  at: (x: number, y: number) => PseudonymSpan | undefined;
}

export interface MarksMirrorProps {
  fieldRef: RefObject<HTMLTextAreaElement | null>;
  /** The text as it stands in the field. */
  text: string;
  /** In their order, without overlaps. */
  spans: readonly PseudonymSpan[];
  ref?: Ref<MarksMirrorHandle>;
}

/** Shades, behind a text field, what the AI will not get to read. Font and wrapping must be those of the field. */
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
