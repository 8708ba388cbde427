import type { ReactNode } from 'react';
import { cx } from './cx';
import { Icon, type IconProps } from './icon';

interface CountBadgeProps {
  value: number;
  /** A mention needs the person; a plain count only tells. */
  mention?: boolean;
  tone?: 'error';
  /** Read out in place of the bare number. */
  label?: string;
  className?: string;
}

export function CountBadge({ value, mention, tone, label, className }: CountBadgeProps) {
  if (value <= 0) return null;
  return (
    <span className={cx('bw-count', className)} data-mention={mention || undefined} data-tone={tone}>
      <span aria-hidden={label ? true : undefined}>{value > 99 ? '99+' : value}</span>
      {label && <span className="bw-sr">{label}</span>}
    </span>
  );
}

export interface StatusChipProps {
  children: ReactNode;
  tone?: 'neutral' | 'ok' | 'warn' | 'error' | 'accent';
  icon?: IconProps['name'];
  dot?: boolean;
  className?: string;
}

export function StatusChip({ children, tone = 'neutral', icon, dot, className }: StatusChipProps) {
  return (
    <span className={cx('bw-chip', className)} data-tone={tone}>
      {dot && <span className="bw-chip-dot" />}
      {icon && <Icon name={icon} size={12} />}
      {children}
    </span>
  );
}
