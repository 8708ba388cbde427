import { useEffect, useState } from 'react';

const STIRRED_MS = 4000;

/** A mascot moves when its agent does something new: a small window that only waits draws nothing. */
export function useStirred(deed: string): boolean {
  const [rested, setRested] = useState<string | null>(null);
  useEffect(() => {
    const timer = setTimeout(() => setRested(deed), STIRRED_MS);
    return () => clearTimeout(timer);
  }, [deed]);
  return rested !== deed;
}
