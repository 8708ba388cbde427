import { useEffect, useRef } from 'react';
import { onNews } from '@/lib/live-news';

/** Calls `onChange` when a person or an agent has changed a memory. */
export function useMemoryChanges(onChange: () => void): void {
  const latest = useRef(onChange);
  latest.current = onChange;
  useEffect(() => onNews('bolm-memory', () => latest.current()), []);
}
