import { useCallback, useEffect, useRef, useState, useSyncExternalStore } from 'react';
import { ApiError } from '@/lib/api/api-error';
import { onPageEvent } from '@/lib/page-events';
import type { Preview } from '@/lib/records/previews';
import { getApi } from '@/store/state';
import { errorText } from '@/ui/errors';
import { useLoad } from '@/ui/use-load';
import { isRestartAsked, onRestartAsked, setPreviewRestartAsked } from './preview-actions';
import { type KnownPreview, type PreviewState, previewState } from './preview-rules';

const READ_EVERY_MS = 20_000;

export interface PreviewView {
  /** The preview as far as it is known. Until the service responds, that is only what the message carried. */
  p: KnownPreview | undefined;
  /** The preview as the service last reported it; null before that. */
  live: KnownPreview | null;
  setLive: (change: (last: KnownPreview | null) => KnownPreview | null) => void;
  /** Null until the preview's state is known. */
  s: PreviewState | null;
  refresh: (force?: boolean) => Promise<void>;
  loadErr: string | null;
  loaded: boolean;
}

/** Loads one preview and keeps it up to date. The `id` can't change, so use it as the component's key. */
export function usePreview(id: string, given?: KnownPreview): PreviewView {
  const [live, setLive] = useState<KnownPreview | null>(null);
  const [gone, setGone] = useState(given?.status === 'deleted');
  const [loadErr, setLoadErr] = useState<string | null>(null);
  const asked = useSyncExternalStore(onRestartAsked, () => isRestartAsked(id));
  const readAt = useRef(0);
  /** Changes reported during a request. They are applied to its response too, which may be older. */
  const changesSince = useRef<Partial<Preview>>({});

  const { load, overtake } = useLoad(id, async (isLatest) => {
    readAt.current = Date.now();
    changesSince.current = {};
    try {
      const answer = await getApi()!.getPreview(id);
      if (!isLatest()) return;
      setLive({ ...answer, ...changesSince.current });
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
    return onPageEvent('bolm-preview', (event) => {
      if (!event) return void refresh();
      const { type, data } = event;
      if (data.id !== id) return;
      if (type === 'preview.deleted') return setGone(true);
      changesSince.current = { ...changesSince.current, ...data };
      // An event contains only what has changed, so the other fields are kept.
      setLive((last) => ({ ...(last ?? known.current), ...data }));
    });
  }, [id, refresh]);

  // If the message that contains the preview is updated with a new status, the preview is loaded again.
  const statusInMessage = given?.status;
  const seen = useRef(statusInMessage);
  useEffect(() => {
    if (seen.current === statusInMessage) return;
    seen.current = statusInMessage;
    if (statusInMessage === 'deleted') setGone(true);
    else void refresh();
  }, [statusInMessage, refresh]);

  const record = live ?? given;
  const p = gone ? { ...(record ?? { id }), status: 'deleted' as const } : record;
  // Only the service knows the current state: a message carries the state at the time it was written.
  const isLive = live?.status === 'live';
  useEffect(() => {
    if (isLive) setPreviewRestartAsked(id, false);
  }, [isLive, id]);

  /** Shows the result of a person's action, and ignores the response to an older request. */
  const change: PreviewView['setLive'] = (next) => {
    overtake();
    setLive(next);
  };
  const s = p?.status ? previewState(p, asked) : null;
  return { p, live, setLive: change, s, refresh, loadErr, loaded: live !== null || gone };
}
