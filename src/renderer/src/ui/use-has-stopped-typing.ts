import { useEffect, useState } from 'react';
import { afterTypingPause } from '@/lib/writing';

/** Returns whether the person has stopped typing since `id` last changed. For dialogs that open by themselves. */
export function useHasStoppedTyping(id: string | undefined): boolean {
  const [ready, setReady] = useState<string>();
  useEffect(() => afterTypingPause(() => setReady(id)), [id]);
  return id !== undefined && ready === id;
}
