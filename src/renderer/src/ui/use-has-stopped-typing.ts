import { useEffect, useState } from 'react';
import { afterTypingPause } from '@/lib/writing';

/** Returns whether the person has stopped typing since this `id` was set. For dialogs that open by themselves. */
export function useHasStoppedTyping(id: string | undefined): boolean {
  const [ready, setReady] = useState<string>();
  useEffect(() => afterTypingPause(() => setReady(id)), [id]);
  return id !== undefined && ready === id;
}
