import { useEffect, useRef, useState } from 'react';
import type { PreviewList } from '@/lib/api/previews';
import { onPageEvent } from '@/lib/page-events';
import type { Preview } from '@/lib/records/previews';
import { getApi } from '@/store/state';
import { useLoad } from '@/ui/use-load';

/** Keeps a list of the current context's previews up to date. For another context, mount the component again. */
export function usePreviewList() {
  const [list, setList] = useState<PreviewList | null>(null);
  const [error, setError] = useState<unknown>(null);
  const isLoading = useRef(false);
  const shown = useRef(list);
  shown.current = list;

  const { load } = useLoad(null, async (isLatest) => {
    isLoading.current = true;
    setError(null);
    try {
      const answer = await getApi()!.listPreviews();
      if (isLatest()) setList(answer);
    } catch (failure) {
      if (isLatest()) setError(failure);
    }
    if (isLatest()) isLoading.current = false;
  });

  const change = (edit: (previews: Preview[]) => Preview[]) =>
    setList((now) => now && { ...now, previews: edit(now.previews) });
  const merge = (part: Partial<Preview> & { id: string }) =>
    change((previews) => previews.map((one) => (one.id === part.id ? { ...one, ...part } : one)));
  const drop = (ids: string[]) => change((previews) => previews.filter(({ id }) => !ids.includes(id)));

  // biome-ignore lint/correctness/useExhaustiveDependencies: these functions always use the current state
  useEffect(() => {
    return onPageEvent('bolm-preview', (told) => {
      if (!told) return void load();
      const { type, data } = told;
      const isNew = shown.current?.previews.every(({ id }) => id !== data.id) && type !== 'preview.deleted';
      if (type === 'preview.deleted') drop([data.id]);
      else merge(data);
      // If the list is being loaded, the response may be older than this event, so it is loaded again.
      if (isNew || isLoading.current) void load();
    });
  }, []);

  return { list, error, load, merge, drop };
}
