import { type RefObject, useLayoutEffect, useRef, useState } from 'react';

const MOST_LINES = 3;
/** How many characters fit in a line of the panel. */
const LINE_CHARS = 56;
const LINE_PX = 18;

const linesOf = (summary: string): string[] =>
  summary
    .split(/\r?\n/)
    .map((line) => line.trim())
    .filter(Boolean);

/** Returns how many lines of the summary are visible without scrolling. */
export const summaryLines = (summary: string): number =>
  Math.min(
    MOST_LINES,
    linesOf(summary).reduce((sum, line) => sum + Math.ceil(line.length / LINE_CHARS), 0),
  );

/** Tracks how far the person has scrolled through a text. */
export function useReading() {
  const box = useRef<HTMLDivElement>(null);
  const seen = useRef(0);
  const [unread, setUnread] = useState(true);
  const look = () => {
    const { scrollTop, clientHeight, scrollHeight } = box.current!;
    seen.current = Math.max(seen.current, scrollTop + clientHeight);
    setUnread(seen.current < scrollHeight - 2);
  };
  // Runs after every render, because the lines wrap differently once the font has loaded.
  useLayoutEffect(look);
  /** Scrolls down by almost a page. The last visible line stays, so that the person can go on from there. */
  const readOn = () => box.current?.scrollBy({ top: box.current.clientHeight - LINE_PX });
  return { box, look, unread, readOn };
}

interface SummaryProps {
  text: string;
  box: RefObject<HTMLDivElement | null>;
  look(): void;
}

export const SummaryText = ({ text, box, look }: SummaryProps) => (
  <div className="isl-summary">
    <div ref={box} onScroll={look}>
      {linesOf(text).map((line, i) => (
        <p key={i}>{line}</p>
      ))}
    </div>
  </div>
);
