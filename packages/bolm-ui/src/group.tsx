import type { ReactNode } from 'react';
import { cx } from './cx';

interface GroupProps {
  children: ReactNode;
  look?: 'card' | 'plain';
  /** Hairlines between the rows. */
  divided?: boolean;
  label?: string;
  className?: string;
}

/** Holds list rows. */
export function Group({ children, look = 'plain', divided = look === 'card', label, className }: GroupProps) {
  return (
    <div
      className={cx('bw-group', className)}
      data-look={look}
      data-divided={divided || undefined}
      {...(label ? { role: 'group', 'aria-label': label } : null)}
    >
      {children}
    </div>
  );
}
