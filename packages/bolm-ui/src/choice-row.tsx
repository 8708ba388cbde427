import { type KeyboardEvent, type ReactNode, useLayoutEffect, useRef } from 'react';
import { cx } from './cx';
import { Icon } from './icon';

interface ChoiceRowProps {
  title: ReactNode;
  on: boolean;
  onClick: () => void;
  onDoubleClick?: () => void;
  lead?: ReactNode;
  sub?: ReactNode;
  sm?: boolean;
  compact?: boolean;
  /** Shows `sub` only while the row is selected. */
  subWhenOn?: boolean;
  disabled?: boolean;
  className?: string;
}

const rowsAround = (row: HTMLButtonElement): HTMLButtonElement[] => [
  ...(row.closest('[role=radiogroup]')?.querySelectorAll<HTMLButtonElement>('[role=radio]:not(:disabled)') ??
    []),
];

function onKeyDown(event: KeyboardEvent<HTMLButtonElement>) {
  const step = { ArrowDown: 1, ArrowRight: 1, ArrowUp: -1, ArrowLeft: -1 }[event.key];
  const rows = rowsAround(event.currentTarget);
  if (!step || rows.length === 0) return;
  const next = rows[(rows.indexOf(event.currentTarget) + step + rows.length) % rows.length];
  event.preventDefault();
  next?.focus();
  if (!event.currentTarget.closest('[data-choose="press"]')) next?.click();
}

/**
 * One option of a list, which needs the role `radiogroup`. The arrow keys move the focus and select. If a selection
 * takes effect immediately, give the list `data-choose="press"`: the keys then only move the focus.
 */
export function ChoiceRow(props: ChoiceRowProps) {
  const { title, on, onClick, onDoubleClick, lead, sub, sm, compact, subWhenOn, disabled, className } = props;
  const row = useRef<HTMLButtonElement>(null);
  // The whole list is one Tab stop: the selected row, or the first one if none is selected.
  useLayoutEffect(() => {
    if (!row.current) return;
    const rows = rowsAround(row.current);
    const stop = rows.find((each) => each.ariaChecked === 'true') ?? rows[0] ?? row.current;
    row.current.tabIndex = stop === row.current ? 0 : -1;
  });
  return (
    // biome-ignore lint/a11y/useSemanticElements: the row contains more than a radio button can
    <button
      ref={row}
      type="button"
      role="radio"
      aria-checked={on}
      className={cx('bw-choice', className)}
      data-on={on || undefined}
      data-sm={sm || undefined}
      data-compact={compact || undefined}
      disabled={disabled}
      onClick={onClick}
      onDoubleClick={onDoubleClick}
      onKeyDown={onKeyDown}
    >
      {lead && <span className="bw-lr-lead">{lead}</span>}
      <span className="bw-lr-text">
        <span className="bw-lr-title">{title}</span>
        {sub && (!subWhenOn || on) && <span className="bw-lr-sub">{sub}</span>}
      </span>
      <span className="bw-choice-mark">{on && <Icon name="check" size={12} />}</span>
    </button>
  );
}
