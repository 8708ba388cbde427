/*
 * Shows one picture of a list in a Radix dialog that the parent controls through `index`. The
 * buttons, the arrow keys and closing don't change the picture themselves: they call
 * `onIndexChange`, and the parent must pass the new index back. Each picture gets a fresh `Stage`,
 * which tracks its loading, while the zoom state lives in `Lightbox` and so carries over from
 * picture to picture.
 */
import { Dialog as Radix } from 'radix-ui';
import { type KeyboardEvent, type ReactNode, useEffect, useState } from 'react';
import { IconButton } from '../icon-button';
import { Picture, RetryablePicture } from '../picture';
import { useReturnFocus } from '../return-focus';
import { Spinner } from '../spinner';
import { useKitText } from '../texts';

export interface LightboxItem {
  /**
   * Also the React key of `Stage`, so a new URL starts again at `loading`, even for the same
   * index.
   */
  src: string;
  /** URL of a small picture that is shown until the large one has loaded. */
  placeholder?: string | null;
  width?: number | null;
  height?: number | null;
  name: string;
  meta?: ReactNode;
}

/**
 * `close`, `prev` and `next` fall back to the kit's texts. `hint` and `count` have no fallback and
 * are left out if missing.
 */
interface LightboxLabels {
  close?: string;
  prev?: string;
  next?: string;
  hint?: string;
  /** Contains the placeholders {i} and {n}. */
  count?: string;
}

interface LightboxProps {
  items: readonly LightboxItem[];
  /** Null closes the lightbox. */
  index: number | null;
  /**
   * Gets null when the dialog wants to close, otherwise an index that is already wrapped into the
   * range of `items`.
   */
  onIndexChange: (index: number | null) => void;
  labels?: LightboxLabels;
  actions?: (item: LightboxItem, index: number) => ReactNode;
}

/**
 * Shows the placeholder, or a spinner without one, until the large picture reports that it has
 * loaded or failed. The large picture is rendered from the start, because its own events end the
 * waiting.
 */
function Stage({ item, large }: { item: LightboxItem; large: boolean }) {
  // Moves from `loading` to `done` or `error`, and a retry sets it back to `loading`, which brings
  // the placeholder or spinner back. Nothing resets it when `item` changes, so `Stage` relies on
  // its key for that.
  const [state, setState] = useState<'loading' | 'done' | 'error'>('loading');
  const text = useKitText();
  return (
    <div className="bw-lightbox-stage" data-large={large || undefined}>
      {state === 'loading' &&
        (item.placeholder ? (
          <Picture className="bw-lightbox-wait" src={item.placeholder} alt="" />
        ) : (
          <Spinner size={24} />
        ))}
      <RetryablePicture
        src={item.src}
        alt={item.name}
        instead={<p>{text('pictureTooLarge')}</p>}
        width={item.width ?? undefined}
        height={item.height ?? undefined}
        data-state={state}
        onLoad={() => setState('done')}
        onError={() => setState('error')}
        onRetry={() => setState('loading')}
      />
    </div>
  );
}

/** Shows pictures in the whole window. The arrow keys switch between them, Escape closes it. */
export function Lightbox({ items, index, onIndexChange, labels = {}, actions }: LightboxProps) {
  const text = useKitText();
  const { remember, onCloseAutoFocus } = useReturnFocus();
  // Kept here and not in `Stage`, which is remounted for each new URL and would lose the zoom.
  const [large, setLarge] = useState(false);
  // An index outside the list also gives undefined, for example after `items` has shrunk. The
  // dialog is then closed without a call of `onIndexChange`.
  const item = index === null ? undefined : items[index];
  const many = items.length > 1;
  // Wraps around at both ends. Adding the length keeps the left side of `%` from going negative:
  // with 3 pictures, a step of -1 from index 0 gives (0 - 1 + 3) % 3 = 2, and a step of 1 from
  // index 2 gives 6 % 3 = 0.
  const go = (step: number) => index !== null && onIndexChange((index + step + items.length) % items.length);

  // Preloads the next and the previous picture.
  useEffect(() => {
    if (index === null) return;
    for (const step of [1, -1]) {
      // Doesn't wrap as `go` does: at the first picture, `items[-1]` is undefined and is skipped.
      const next = items[index + step];
      if (next) new Image().src = next.src;
    }
  }, [index, items]);

  const onKeyDown = (event: KeyboardEvent) => {
    // Other keys give undefined. They return before `preventDefault`, so they keep their usual
    // effect.
    const step = { ArrowRight: 1, ArrowLeft: -1 }[event.key];
    if (!step || !many) return;
    event.preventDefault();
    go(step);
  };

  return (
    <Radix.Root open={item !== undefined} onOpenChange={(open) => open || onIndexChange(null)}>
      <Radix.Portal>
        <Radix.Overlay className="bw-lightbox-scrim" />
        {item && index !== null && (
          <Radix.Content
            ref={remember}
            className="bw-dialog bw-lightbox"
            aria-describedby={undefined}
            onKeyDown={onKeyDown}
            data-size="full"
            onCloseAutoFocus={onCloseAutoFocus}
            // Focuses the lightbox itself: a focused button would cover the picture with its tooltip.
            onOpenAutoFocus={(event) => {
              // Stops Radix from moving the focus to the first button. The focus must still land
              // inside the content, or `onKeyDown` wouldn't receive the arrow keys.
              event.preventDefault();
              (event.currentTarget as HTMLElement).focus();
            }}
          >
            <header className="bw-lightbox-head">
              <div className="bw-lightbox-titles">
                <Radix.Title className="bw-lightbox-name">{item.name}</Radix.Title>
                {item.meta && <p className="bw-lightbox-meta">{item.meta}</p>}
              </div>
              {many && labels.count && (
                <span className="bw-lightbox-meta">
                  {labels.count.replace('{i}', String(index + 1)).replace('{n}', String(items.length))}
                </span>
              )}
              <IconButton
                icon={large ? 'zoomOut' : 'zoomIn'}
                label={text('zoom')}
                tipSide="bottom"
                active={large}
                onClick={() => setLarge(!large)}
              />
              {actions?.(item, index)}
              <Radix.Close asChild>
                <IconButton icon="x" label={labels.close ?? text('close')} tipSide="bottom" />
              </Radix.Close>
            </header>
            <Stage key={item.src} item={item} large={large} />
            {many && (
              <>
                <IconButton
                  className="bw-lightbox-prev"
                  size="lg"
                  icon="chevronLeft"
                  label={labels.prev ?? text('previous')}
                  onClick={() => go(-1)}
                />
                <IconButton
                  className="bw-lightbox-next"
                  size="lg"
                  icon="chevronRight"
                  label={labels.next ?? text('next')}
                  onClick={() => go(1)}
                />
              </>
            )}
            {labels.hint && <p className="bw-lightbox-hint">{labels.hint}</p>}
          </Radix.Content>
        )}
      </Radix.Portal>
    </Radix.Root>
  );
}
