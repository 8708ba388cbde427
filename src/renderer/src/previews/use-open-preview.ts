import { useEffect, useState } from 'react';
import { getApi } from '@/store/state';
import { errorText } from '@/ui/errors';

/** The address under which the running preview opens for this person; `turn` asks for a new one. */
export function useOpenPreview(previewId: string, running: boolean, turn: number) {
  const [opened, setOpened] = useState<{ url: string } | null>(null);
  const [error, setError] = useState<string | null>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new turn opens it anew
  useEffect(() => {
    setOpened(null);
    setError(null);
    if (!running) return;
    let late = false;
    getApi()!
      .openPreview(previewId)
      .then(
        (url) => late || setOpened({ url }),
        (failure) => late || setError(errorText(failure)),
      );
    return () => {
      late = true;
    };
  }, [previewId, running, turn]);
  return { opened, error };
}
