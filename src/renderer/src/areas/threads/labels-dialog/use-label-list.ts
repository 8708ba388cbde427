import { useEffect, useRef, useState } from 'react';
import type { LabelInfo } from '@/lib/records/messages';
import { loadThreadLabels } from '@/store/inbox/labels';
import { useStore } from '@/store/state';

/** Loads the labels with their usage, and reloads them whenever labels have changed, here or elsewhere. */
export function useLabelList() {
  const rev = useStore((state) => state.threadList.labelsRev ?? 0);
  const [labels, setLabels] = useState<LabelInfo[] | null>(null);
  const [error, setError] = useState<unknown>(null);
  const asked = useRef(0);
  const shown = useRef(0);

  const [load] = useState(() => async () => {
    const request = ++asked.current;
    const isOld = () => request < shown.current;
    try {
      const answer = await loadThreadLabels();
      if (isOld()) return;
      shown.current = request;
      setLabels(answer);
      setError(null);
    } catch (failure) {
      if (!isOld()) setError(failure);
    }
  });

  // biome-ignore lint/correctness/useExhaustiveDependencies: a new revision means that labels have changed
  useEffect(() => void load(), [load, rev]);
  return { labels, error, load };
}
