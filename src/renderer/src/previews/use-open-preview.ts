import { useState } from 'react';
import { getApi } from '@/store/state';
import { errorText } from '@/ui/errors';
import { useLoad } from '@/ui/use-load';

/** Returns the address under which this person can open the running preview. `open` requests a new one. */
export function useOpenPreview(previewId: string, running: boolean) {
  const [opened, setOpened] = useState<{ url: string } | null>(null);
  const [error, setError] = useState<string | null>(null);
  const { load: open } = useLoad(running && previewId, async (isLatest) => {
    setOpened(null);
    setError(null);
    if (!running) return;
    try {
      const url = await getApi()!.openPreview(previewId);
      if (isLatest()) setOpened({ url });
    } catch (failure) {
      if (isLatest()) setError(errorText(failure));
    }
  });
  return { opened, error, open };
}
