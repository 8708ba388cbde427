import { useEffect, useState } from 'react';
import { afterPause } from '@/lib/writing';

/** For a dialog that comes by itself: whether the person has stopped typing since this came. */
export function usePauseFor(id: string | undefined): boolean {
  const [ready, setReady] = useState<string>();
  useEffect(() => afterPause(() => setReady(id)), [id]);
  return id !== undefined && ready === id;
}
