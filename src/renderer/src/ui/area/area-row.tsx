import { cx } from 'bolm-ui/cx';
import { Tooltip } from 'bolm-ui/tooltip';
import { type MouseEvent, type ReactNode, useId } from 'react';

interface AreaRowProps {
  lead?: ReactNode;
  title: ReactNode;
  sub?: ReactNode;
  end?: ReactNode;
  /** At the end while nothing points at the row. */
  rest?: ReactNode;
  /** Controls, in the place of `rest` while the pointer or the focus is in the row. */
  hover?: ReactNode;
  onOpen: () => void;
  current?: boolean;
  tight?: boolean;
  unread?: boolean;
  unreadTip?: string;
  className?: string;
  /** Accessible name where the title doesn't say it. */
  label?: string;
}

/**
 * A press on a control in the row is the control's, wherever else it lands it opens the row. One in a menu of the
 * row arrives here too, though the menu stands elsewhere on the page.
 */
const isForRow = ({ target, currentTarget }: MouseEvent<HTMLElement>) =>
  currentTarget.contains(target as Element) &&
  !currentTarget.contains((target as Element).closest('button, a, [role=menuitem]'));

/**
 * A thing in a list. Its own button lies beneath the content, so that controls in the row don't nest in it.
 * The list around makes the rows one Tab stop with `useRowFocus`.
 */
export function AreaRow(props: AreaRowProps) {
  const { lead, title, sub, end, rest, hover, onOpen, current, tight, unread, unreadTip, className, label } =
    props;
  const id = useId();
  // A title of several words and signs says more than the name that the row has in its place.
  const words = cx(label && typeof title !== 'string' && id, sub ? `${id}-sub` : null);
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: the button in it serves the keyboard
    <div
      className={cx('ar-row', tight && 'ar-row--tight', className)}
      data-unread={unread || undefined}
      data-current={current || undefined}
      onClick={(event) => {
        if (!isForRow(event)) return;
        // As if the button had caught the press: the keys go on from this row.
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
