import { type ReactNode, useEffect, useRef } from 'react';

interface LoadMoreProps {
  /**
   * True while there is more to load and nothing is loading or has failed. Whenever it becomes true again, the position
   * of the list's end is checked again, so that pages load until the view is full.
   */
  ready: boolean;
  onReach: () => void;
  /** The next page is loaded when the list's end is this many pixels outside the view. */
  ahead?: number;
  /** Shown in place of the next page while it loads. */
  children?: ReactNode;
}

/** The end of a list. Loads the next page when it comes near the view. */
export function LoadMore({ ready, onReach, ahead = 240, children }: LoadMoreProps) {
  const end = useRef<HTMLDivElement>(null);
  const reach = useRef(onReach);
  reach.current = onReach;
  useEffect(() => {
    if (!ready || !end.current) return;
    const observer = new IntersectionObserver(
      // If the page was busy, several changes are reported together. Only the last one counts.
      (entries) => {
        if (entries.at(-1)?.isIntersecting) reach.current();
      },
      // The margin only works if the root is the scrolling element.
      { root: end.current.closest('.bw-scroll'), rootMargin: `${ahead}px 0px` },
    );
    observer.observe(end.current);
    return () => observer.disconnect();
  }, [ready, ahead]);
  return <div ref={end}>{children}</div>;
}
