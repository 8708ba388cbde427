import { cx } from 'bolm-ui/cx';
import { Tooltip } from 'bolm-ui/tooltip';
import { type MouseEvent, type ReactNode, useId } from 'react';

interface AreaRowProps {
  lead?: ReactNode;
  title: ReactNode;
  sub?: ReactNode;
  end?: ReactNode;
  /** Shown at the row's end while neither the pointer nor the focus is in the row. */
  rest?: ReactNode;
  /** Controls that replace `rest` while the pointer or the focus is in the row. */
  hover?: ReactNode;
  onOpen: () => void;
  current?: boolean;
  tight?: boolean;
  unread?: boolean;
  unreadTip?: string;
  className?: string;
  /** The accessible name, if the title isn't suitable. */
  label?: string;
}

/**
 * Returns whether a click should open the row, because it didn't hit a control. React also reports clicks in the row's
 * menu here, although the menu is elsewhere in the document.
 */
const isForRow = ({ target, currentTarget }: MouseEvent<HTMLElement>) =>
  currentTarget.contains(target as Element) &&
  !currentTarget.contains((target as Element).closest('button, a, [role=menuitem]'));

/**
 * An item of a list. Its own button is behind the content, so that the row's controls aren't nested in it.
 * The surrounding list makes all rows a single Tab stop with `useRowFocus`.
 */
export function AreaRow(props: AreaRowProps) {
  const { lead, title, sub, end, rest, hover, onOpen, current, tight, unread, unreadTip, className, label } =
    props;
  const id = useId();
  // The label replaces the title as the row's name, so a title with more than text is added to the description.
  const words = cx(label && typeof title !== 'string' && id, sub ? `${id}-sub` : null);
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: its button handles the keys
    <div
      className={cx('ar-row', tight && 'ar-row--tight', className)}
      data-unread={unread || undefined}
      data-current={current || undefined}
      onClick={(event) => {
        if (!isForRow(event)) return;
        // Focuses the row's button as if it had been clicked, so that the arrow keys continue from this row.
        event.currentTarget.querySelector<HTMLElement>('.ar-row-open')?.focus({ preventScroll: true });
        onOpen();
      }}
    >
      <button
        type="button"
        data-row
        className="ar-row-open"
        aria-label={label}
        aria-labelledby={label ? undefined : id}
        aria-describedby={words}
        aria-current={current || undefined}
        onClick={onOpen}
      />
      {unread && (
        <Tooltip label={unreadTip}>
          <span className="ar-row-dot" aria-hidden />
        </Tooltip>
      )}
      {lead}
      <div className="ar-row-main">
        <div className="ar-row-title" id={id}>
          {title}
        </div>
        {sub && (
          <div className="ar-row-sub" id={`${id}-sub`}>
            {sub}
          </div>
        )}
      </div>
      {(end || rest || hover) && (
        <div className="ar-row-end" data-swap={(rest && hover && true) || undefined}>
          {end}
          {rest && <span className="ar-row-rest">{rest}</span>}
          {hover && <span className="ar-row-hover">{hover}</span>}
        </div>
      )}
    </div>
  );
}
