/*
 * Draws a centred-message block from optional parts, and leaves out the wrapper of each part that
 * is missing. `kind`, `size` and `tone` only reach the styles as data attributes, except that
 * `kind` also picks the default icon.
 */
import type { ReactNode } from 'react';
import { cx } from './cx';
import { type IconName, iconOr } from './icon';

export interface EmptyStateProps {
  title: ReactNode;
  kind?: 'empty' | 'filtered' | 'unavailable';
  size?: 'page' | 'section';
  icon?: IconName | ReactNode;
  /** Shown instead of the icon, such as a sleeping mascot. */
  art?: ReactNode;
  children?: ReactNode;
  detail?: ReactNode;
  actions?: ReactNode;
  tone?: 'error';
  role?: 'alert';
  className?: string;
}

/**
 * `empty` has no icon of its own, so that a plain empty list shows only its text.
 */
const ICONS = { empty: undefined, filtered: 'search', unavailable: 'plug' } as const;

export function EmptyState(props: EmptyStateProps) {
  // `kind` must come before `icon`, whose default reads it. Passing `null` as `icon` suppresses
  // the default, while `undefined` doesn't.
  const { title, kind = 'empty', size = 'page', icon = ICONS[kind], art, children, detail, actions } = props;
  return (
    <div
      className={cx('bw-empty', props.className)}
      data-kind={kind}
      data-size={size}
      data-tone={props.tone}
      role={props.role}
    >
      {art ?? (icon && <span className="bw-empty-icon">{iconOr(icon, 20)}</span>)}
      <p className="bw-empty-title">{title}</p>
      {children && <div className="bw-empty-text">{children}</div>}
      {detail && <div className="bw-empty-detail">{detail}</div>}
      {actions && <div className="bw-empty-actions">{actions}</div>}
    </div>
  );
}
