import { useEffect, useState } from 'react';

/** True at once, and for a moment after the flag has gone: what was opened from a row can still be reached. */
export function useLingeringFlag(flag: boolean, delay = 140): boolean {
  const [held, setHeld] = useState(flag);
  useEffect(() => {
    if (flag) {
      setHeld(true);
      return;
    }
    const timer = setTimeout(() => setHeld(false), delay);
    return () => clearTimeout(timer);
  }, [flag, delay]);
  return flag || held;
}
