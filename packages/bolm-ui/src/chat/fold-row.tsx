/*
 * Renders a header button that folds its content in and out. The caller holds the open state, and
 * `onToggle` only asks for a change. Folding unmounts the children, so state inside them is lost.
 */
import { type ReactNode, useId } from 'react';
import { cx } from '../cx';
import { Icon } from '../icon';

interface FoldRowProps {
  open: boolean;
  onToggle: () => void;
  label: ReactNode;
  avatars?: ReactNode;
  /** The folded content. It is rendered only while the row is open. */
  children: ReactNode;
  title?: string;
  className?: string;
}

export function FoldRow({ open, onToggle, label, avatars, children, title, className }: FoldRowProps) {
  // Links the button to the body, but only while open, since no element has this id otherwise.
  const id = useId();
  return (
    <div className={cx('bw-fold', className)} data-open={open || undefined}>
      <button
        type="button"
        className="bw-fold-head"
        aria-expanded={open}
        aria-controls={open ? id : undefined}
        title={title}
        onClick={onToggle}
      >
        {avatars}
        <span>{label}</span>
        <Icon name="chevronDown" size={14} />
      </button>
      {open && (
        <div id={id} className="bw-fold-body">
          {children}
        </div>
      )}
    </div>
  );
}
