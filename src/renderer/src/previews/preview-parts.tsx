/*
 * Draws the small pieces that the preview views are built from. Most of them turn props straight
 * into markup, while the page picture also runs an effect. That effect starts from the stored
 * picture and asks for a new capture once the page is live, in sight and in a focused window. The
 * outline fills the place until there is a picture.
 */
import { cx } from 'bolm-ui/cx';
import { Icon } from 'bolm-ui/icon';
import { IconButton, type IconButtonProps } from 'bolm-ui/icon-button';
import { Picture } from 'bolm-ui/picture';
import { useEffect, useRef, useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { capturePreviewShot } from './capture';
import { PREVIEW_STATE_KEYS, type PreviewState } from './preview-rules';
import { isShotFresh, readPreviewShot } from './shots';
import './previews.css';
import './texts';

/** Shows the outline of a web page, animated while the page itself is awaited. */
export const PreviewSkeleton = ({ shimmer }: { shimmer?: boolean }) => (
  <span className={cx('preview-outline', shimmer && 'preview-shimmer')} aria-hidden>
    <span className="preview-outline-bar">
      <i />
      <i />
      <i />
    </span>
    {[0, 1].map((column) => (
      <span key={column} className="preview-outline-column">
        <i />
        <i />
        <i />
        <i />
      </span>
    ))}
  </span>
);

/**
 * `archived` changes only the words, and only in state `stop`; `data-state` stays `stop`, so
 * styles can't tell the two apart.
 */
export const PreviewStatus = ({ state, archived }: { state: PreviewState; archived?: boolean }) => (
  <span className="preview-status" data-state={state}>
    <i />
    {translate(state === 'stop' && archived ? 'preview.archived' : PREVIEW_STATE_KEYS[state])}
  </span>
);

export function PreviewFavicon({ src }: { src?: string | null }) {
  // Holds the address that failed instead of a flag, so a new `src` gets its own attempt without a
  // reset: after `a.ico` fails, `b.ico` differs from it and is tried.
  const [failed, setFailed] = useState<string | null>(null);
  return src && failed !== src ? (
    <Picture
      key={src}
      className="preview-favicon"
      src={src}
      alt=""
      width={14}
      height={14}
      onError={() => setFailed(src)}
    />
  ) : (
    <Icon name="globe" size={14} className="preview-favicon" />
  );
}

export const PreviewActionButton = (props: Omit<IconButtonProps, 'size'>) => (
  <IconButton size="sm" {...props} />
);

interface PreviewShotProps {
  id: string;
  live: boolean;
  starting?: boolean;
}

/** Shows the latest picture of a page. A new one is taken only while the page is running and the person is looking. */
export function PreviewShot({ id, live, starting }: PreviewShotProps) {
  // The initializer runs on the first render only, so a stored picture appears at once and storage
  // isn't read on each render.
  const [data, setData] = useState(() => readPreviewShot(id)?.data ?? null);
  const place = useRef<HTMLSpanElement>(null);
  useEffect(() => {
    if (!live || !place.current) return;
    let inSight = false;
    let ended = false;
    const look = async () => {
      // Runs on every change of visibility and on window focus, so the freshness check is what
      // keeps repeated calls from capturing again within ten minutes.
      if (!inSight || !document.hasFocus() || isShotFresh(id)) return;
      const shot = await capturePreviewShot(id);
      // A capture can finish after the effect was cleaned up; without `ended`, the picture of the
      // former `id` could replace the current one.
      if (shot && !ended) setData(shot);
    };
    const observer = new IntersectionObserver(
      (entries) => {
        // One callback can deliver several queued changes, oldest first, so only the last entry
        // tells the present visibility.
        inSight = entries.at(-1)?.isIntersecting ?? false;
        void look();
      },
      { rootMargin: '200px' },
    );
    observer.observe(place.current);
    window.addEventListener('focus', look);
    return () => {
      ended = true;
      observer.disconnect();
      window.removeEventListener('focus', look);
    };
  }, [id, live]);
  return (
    <span ref={place} className="preview-shot">
      {data ? <img src={data} alt="" /> : <PreviewSkeleton shimmer={live || starting} />}
    </span>
  );
}
