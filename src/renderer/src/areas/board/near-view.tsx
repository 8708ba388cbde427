import { type ReactNode, useEffect, useRef, useState } from 'react';

const AHEAD_PX = 800;

interface NearViewProps {
  /** So high it is thought to be until it has been drawn. */
  height: number;
  /** Drawn from the start. */
  first: boolean;
  children: () => ReactNode;
}

/** A part of a long list that is drawn only while it is, or soon comes, in sight. */
export function NearView({ height, first, children }: NearViewProps) {
  const box = useRef<HTMLDivElement>(null);
  const [near, setNear] = useState(first);
  const [known, setKnown] = useState(height);
  useEffect(() => {
    const element = box.current!;
    const observer = new IntersectionObserver(
      ([entry]) => {
        const isNear = entry!.isIntersecting;
        // Who scrolls away from the card they are at finds it again, and Tab still leads into the list.
        const leadsHere = element.contains(document.activeElement) || element.querySelector('[tabindex="0"]');
        if (!isNear && leadsHere) return;
        if (!isNear && element.childElementCount > 0) setKnown(element.offsetHeight);
        setNear(isNear);
      },
      // Counts for whatever scrolls around it: the column or the page.
      { scrollMargin: `${AHEAD_PX}px 0px` },
    );
    observer.observe(element);
    return () => observer.disconnect();
  }, []);
  return (
    <div ref={box} style={near ? undefined : { height: known }}>
      {near && children()}
    </div>
  );
}
