import { useEffect, useState } from 'react';

const LOOK_MS = 100;

const place = () => `${window.screenX} ${window.screenY}`;

/** Returns where the window is on the screen. It is polled, because a page receives no event when its window moves. */
export function useWindowPlace(): string {
  const [now, setNow] = useState(place);
  useEffect(() => {
    const timer = setInterval(() => setNow(place()), LOOK_MS);
    return () => clearInterval(timer);
  }, []);
  return now;
}
