import { type ImgHTMLAttributes, type ReactNode, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { Button } from './button';
import { cx } from './cx';
import { Icon } from './icon';
import { Listeners } from './listeners';
import { useKitText } from './texts';

/** The maximum number of pixels. Few cameras produce more, but drawing a file that does could block the page. */
const MOST_POINTS = 50_000_000;

export const canDraw = (width: number, height: number): boolean => width * height <= MOST_POINTS;

interface PictureProps extends ImgHTMLAttributes<HTMLImageElement> {
  /** May change to another URL of the same picture. Another picture needs a new `key`, or its size isn't checked. */
  src: string;
  alt: string;
  /** Shown if the picture failed to load or has too many pixels. Both call `onError`. */
  instead?: ReactNode;
}

const fits = ({ naturalWidth, naturalHeight }: HTMLImageElement) => canDraw(naturalWidth, naturalHeight);

const missing = new Listeners('missing pictures');

/** Retries the pictures that failed to load. Called when the page is connected to the service again. */
export const retryFailedPictures = (): void => missing.notify();

/** A picture from any source. It stays hidden until its size is known, so that the browser doesn't draw a huge one. */
export function Picture({ src, alt, instead = null, className, onLoad, onError, ...rest }: PictureProps) {
  const [refused, setRefused] = useState<string | null>(null);
  const [isMissed, setMissed] = useState(false);
  const [known, setKnown] = useState(false);
  const image = useRef<HTMLImageElement>(null);
  // A picture that the page has already loaded elsewhere appears without delay.
  useLayoutEffect(() => {
    const { current } = image;
    if (current?.complete && current.naturalWidth > 0 && fits(current)) setKnown(true);
  }, []);
  useEffect(() => {
    if (!isMissed) return;
    return missing.subscribe(() => {
      setMissed(false);
      setRefused(null);
    });
  }, [isMissed]);
  if (refused === src) return instead;
  return (
    <img
      {...rest}
      ref={image}
      src={src}
      alt={alt}
      className={cx('bw-picture', className)}
      data-known={known || undefined}
      onLoad={(event) => {
        const drawn = fits(event.currentTarget);
        if (drawn) setKnown(true);
        else setRefused(src);
        (drawn ? onLoad : onError)?.(event);
      }}
      onError={(event) => {
        setMissed(true);
        setRefused(src);
        onError?.(event);
      }}
    />
  );
}

/** Returns whether a picture failed to load. A retry may then help, unlike for a picture with too many pixels. */
export const isMissing = ({ type }: { type: string }): boolean => type === 'error';

interface RetryablePictureProps extends PictureProps {
  onRetry?: () => void;
}

/** A single picture. If it fails to load, a button lets the person retry. */
export function RetryablePicture({ onRetry, onError, instead, ...rest }: RetryablePictureProps) {
  const text = useKitText();
  const [missing, setMissing] = useState(false);
  const [tries, setTries] = useState(0);
  const retry = () => {
    setTries(tries + 1);
    onRetry?.();
  };
  return (
    <Picture
      key={tries}
      {...rest}
      onError={(event) => {
        setMissing(isMissing(event));
        onError?.(event);
      }}
      instead={
        missing ? (
          <span className="bw-picture-missing">
            <Icon name="image" size={24} />
            {text('pictureMissing')}
            <Button size="sm" onClick={retry}>
              {text('retry')}
            </Button>
          </span>
        ) : (
          instead
        )
      }
    />
  );
}
