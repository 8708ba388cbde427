import { useEffect, useRef } from 'react';
import { onPageEvent } from '@/lib/page-events';

/** Calls `onChange` when a person or an agent has changed a memory. */
export function useMemoryChanges(onChange: () => void): void {
  const latest = useRef(onChange);
  latest.current = onChange;
  useEffect(() => onPageEvent('bolm-memory', () => latest.current()), []);
}
