import { useEffect, useState } from 'react';

const STIRRED_MS = 4000;

/** Returns true for a moment after `deed` changes. Mascots move only then, so that idle windows aren't repainted. */
export function useChangedRecently(deed: string): boolean {
  const [rested, setRested] = useState<string | null>(null);
  useEffect(() => {
    const timer = setTimeout(() => setRested(deed), STIRRED_MS);
    return () => clearTimeout(timer);
  }, [deed]);
  return rested !== deed;
}
