import { type ReactNode, useEffect, useRef } from 'react';

interface LoadMoreProps {
  /**
   * True only while there is more, nothing loads and nothing has failed: what fails waits for the person. Coming
   * back to true looks anew, so that a page too short to fill the view calls for the next.
   */
  ready: boolean;
  onReach: () => void;
  /** So far ahead of the visible end the next page is asked for. */
  ahead?: number;
  /** What stands in the place of the next page while it loads. */
  children?: ReactNode;
}

/** The end of a list that loads on as it comes near. */
export function LoadMore({ ready, onReach, ahead = 240, children }: LoadMoreProps) {
  const end = useRef<HTMLDivElement>(null);
  const reach = useRef(onReach);
  reach.current = onReach;
  useEffect(() => {
    if (!ready || !end.current) return;
    const observer = new IntersectionObserver(
      // A busy page hears of several changes at once.
      (entries) => {
        if (entries.at(-1)?.isIntersecting) reach.current();
      },
      // A margin only counts for the element that scrolls.
      { root: end.current.closest('.bw-scroll'), rootMargin: `${ahead}px 0px` },
    );
    observer.observe(end.current);
    return () => observer.disconnect();
  }, [ready, ahead]);
  return <div ref={end}>{children}</div>;
}
