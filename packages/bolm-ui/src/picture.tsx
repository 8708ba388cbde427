import { type ImgHTMLAttributes, type ReactNode, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { Button } from './button';
import { cx } from './cx';
import { Icon } from './icon';
import { Listeners } from './listeners';
import { useKitText } from './texts';

/** More than most cameras make. Few bytes can declare far more, and drawing those stops the page for seconds. */
const MOST_POINTS = 50_000_000;

export const canDraw = (width: number, height: number): boolean => width * height <= MOST_POINTS;

interface PictureProps extends ImgHTMLAttributes<HTMLImageElement> {
  /** May become another address of the same picture. Another picture needs another `key`, or it is drawn unmeasured. */
  src: string;
  alt: string;
  /** Stands there when the picture didn't come, or has too many points, which counts as an error. */
  instead?: ReactNode;
}

const fits = ({ naturalWidth, naturalHeight }: HTMLImageElement) => canDraw(naturalWidth, naturalHeight);

const missing = new Listeners('missing pictures');

/** The connection is back: what didn't come may come now. */
export const bringMissingPictures = (): void => missing.tell();

/** A picture from anyone. It stays unseen, and so undrawn, until its size is known. */
export function Picture({ src, alt, instead = null, className, onLoad, onError, ...rest }: PictureProps) {
  const [refused, setRefused] = useState<string | null>(null);
  const [isMissed, setMissed] = useState(false);
  const [known, setKnown] = useState(false);
  const image = useRef<HTMLImageElement>(null);
  // One that the page has already shown elsewhere must not be missing for a moment.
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

/** The event of a picture that didn't come: the next try may bring it, unlike one that has too many points. */
export const isMissing = ({ type }: { type: string }): boolean => type === 'error';

interface LonePictureProps extends PictureProps {
  onRetry?: () => void;
}

/** For a picture that stands alone: when it doesn't come, the person can ask for it once more. */
export function LonePicture({ onRetry, onError, instead, ...rest }: LonePictureProps) {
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
