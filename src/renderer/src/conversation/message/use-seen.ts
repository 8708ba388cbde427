/*
 * Watches an element only while the caller wants it and it hasn't been seen yet.
 */
import { type RefObject, useEffect, useState } from 'react';

/** Returns true once at least half of an element has been visible in a focused window. */
export function useSeenWhileFocused(element: RefObject<HTMLElement | null>, wanted: boolean): boolean {
  const [seen, setSeen] = useState(false);
  // Once `seen` is true this turns false, which runs the cleanup below; `seen` never goes back.
  const watching = wanted && !seen;
  useEffect(() => {
    if (!watching || !element.current) return;
    let visible = false;
    // Scrolling, focus or page visibility may be the last condition to come true, so all three
    // lead here.
    const check = () => {
      if (visible && document.hasFocus() && !document.hidden) setSeen(true);
    };
    const observer = new IntersectionObserver(
      (entries) => {
        visible = entries.at(-1)!.intersectionRatio >= 0.5;
        check();
      },
      { threshold: 0.5 },
    );
    observer.observe(element.current);
    window.addEventListener('focus', check);
    document.addEventListener('visibilitychange', check);
    return () => {
      observer.disconnect();
      window.removeEventListener('focus', check);
      document.removeEventListener('visibilitychange', check);
    };
  }, [watching, element]);
  return seen;
}
