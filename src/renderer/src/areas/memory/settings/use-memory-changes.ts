import { useEffect, useRef } from 'react';

/** Calls when somebody, or an agent, has changed a memory. */
export function useMemoryChanges(onChange: () => void): void {
  const latest = useRef(onChange);
  latest.current = onChange;
  useEffect(() => {
    const hear = () => latest.current();
    window.addEventListener('bolm-memory', hear);
    return () => window.removeEventListener('bolm-memory', hear);
  }, []);
}
