/*
 * Renders two small labels, a capped count and a chip with an optional dot and icon before its
 * content. Both hand their tone to the stylesheet as a data attribute.
 */
import type { ReactNode } from 'react';
import { Icon, type IconProps } from './icon';

interface CountBadgeProps {
  value: number;
  /** Highlights the count because something needs the person, such as a mention. */
  mention?: boolean;
  tone?: 'error';
  /** Screen readers read this instead of the number. */
  label?: string;
}

export function CountBadge({ value, mention, tone, label }: CountBadgeProps) {
  // Zero and negative counts show nothing. 99 appears as it is, and 100 becomes "99+".
  if (value <= 0) return null;
  // `undefined` leaves the attribute out, while React would write `false` as the text "false".
  return (
    <span className="bw-count" data-mention={mention || undefined} data-tone={tone}>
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
}

export function StatusChip({ children, tone = 'neutral', icon, dot }: StatusChipProps) {
  return (
    <span className="bw-chip" data-tone={tone}>
      {dot && <span className="bw-chip-dot" />}
      {icon && <Icon name={icon} size={12} />}
      {children}
    </span>
  );
}
