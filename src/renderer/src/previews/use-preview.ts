import { useCallback, useEffect, useRef, useState, useSyncExternalStore } from 'react';
import { ApiError } from '@/lib/api/api-error';
import { onNews } from '@/lib/live-news';
import type { Preview } from '@/lib/records/previews';
import { getApi } from '@/store/state';
import { errorText } from '@/ui/errors';
import { useLoad } from '@/ui/use-load';
import { isRestartAsked, onRestartAsked, setPreviewRestartAsked } from './preview-actions';
import { type KnownPreview, type PreviewState, previewState } from './preview-rules';

const READ_EVERY_MS = 20_000;

export interface PreviewView {
  /** What there is to show; a message may have told less than the service knows. */
  p: KnownPreview | undefined;
  /** As the service told it; none until then. */
  live: KnownPreview | null;
  setLive: (change: (last: KnownPreview | null) => KnownPreview | null) => void;
  /** None while nobody has told how it stands. */
  s: PreviewState | null;
  refresh: (force?: boolean) => Promise<void>;
  loadErr: string | null;
  loaded: boolean;
}

/** One preview as it stands. Another preview wants another component: give it the id as its key. */
export function usePreview(id: string, given?: KnownPreview): PreviewView {
  const [live, setLive] = useState<KnownPreview | null>(null);
  const [gone, setGone] = useState(given?.status === 'deleted');
  const [loadErr, setLoadErr] = useState<string | null>(null);
  const asked = useSyncExternalStore(onRestartAsked, () => isRestartAsked(id));
  const readAt = useRef(0);
  /** What was announced while the service was asked: its answer may be older. */
  const news = useRef<Partial<Preview>>({});

  const { load, overtake } = useLoad(id, async (isLatest) => {
    readAt.current = Date.now();
    news.current = {};
    try {
      const answer = await getApi()!.getPreview(id);
      if (!isLatest()) return;
      setLive({ ...answer, ...news.current });
      setLoadErr(null);
    } catch (failure) {
      if (!isLatest()) return;
      if (failure instanceof ApiError && failure.status === 404) setGone(true);
      else setLoadErr(errorText(failure));
    }
  });
  const refresh = useCallback(
    async (force = true) => {
      if (force || Date.now() - readAt.current >= READ_EVERY_MS) await load();
    },
    [load],
  );

  useEffect(() => {
    const onFocus = () => void refresh(false);
    window.addEventListener('focus', onFocus);
    return () => window.removeEventListener('focus', onFocus);
  }, [refresh]);

  const known = useRef(given);
  known.current = given;
  useEffect(() => {
    return onNews('bolm-preview', (told) => {
      if (!told) return void refresh();
      const { type, data } = told;
      if (data.id !== id) return;
      if (type === 'preview.deleted') return setGone(true);
      news.current = { ...news.current, ...data };
      // It tells only what changed: the rest is what was known before.
      setLive((last) => ({ ...(last ?? known.current), ...data }));
    });
  }, [id, refresh]);

  // The message itself was changed.
  const told = given?.status;
  const seen = useRef(told);
  useEffect(() => {
    if (seen.current === told) return;
    seen.current = told;
    if (told === 'deleted') setGone(true);
    else void refresh();
  }, [told, refresh]);

  const record = live ?? given;
  const p = gone ? { ...(record ?? { id }), status: 'deleted' as const } : record;
  // Only the service knows: a message tells how it stood when it was written.
  const isLive = live?.status === 'live';
  useEffect(() => {
    if (isLive) setPreviewRestartAsked(id, false);
  }, [isLive, id]);

  /** What the person did is newer than what the service is still being asked. */
  const change: PreviewView['setLive'] = (next) => {
    overtake();
    setLive(next);
  };
  const s = p?.status ? previewState(p, asked) : null;
  return { p, live, setLive: change, s, refresh, loadErr, loaded: live !== null || gone };
}
