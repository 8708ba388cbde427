import { useEffect, useState } from 'react';
import { afterPause } from '@/lib/writing';

/** Returns whether the person has stopped typing since this `id` was set. For dialogs that open by themselves. */
export function usePauseFor(id: string | undefined): boolean {
  const [ready, setReady] = useState<string>();
  useEffect(() => afterPause(() => setReady(id)), [id]);
  return id !== undefined && ready === id;
}
