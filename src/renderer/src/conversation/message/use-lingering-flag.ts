import { useEffect, useState } from 'react';

/** Stays true for a moment after the flag is cleared, so that a row's actions outlive the menu opened from them. */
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
