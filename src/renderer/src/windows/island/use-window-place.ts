import { useEffect, useState } from 'react';

const LOOK_MS = 100;

const place = () => `${window.screenX} ${window.screenY}`;

/** Where the window stands on the screen. No event tells a page that it was moved, and the next redraw may be late. */
export function useWindowPlace(): string {
  const [now, setNow] = useState(place);
  useEffect(() => {
    const timer = setInterval(() => setNow(place()), LOOK_MS);
    return () => clearInterval(timer);
  }, []);
  return now;
}
