/*
 * Wraps rows in a container whose look and dividers are left to the styles.
 */
import type { ReactNode } from 'react';
import { cx } from './cx';

interface GroupProps {
  children: ReactNode;
  look?: 'card' | 'plain';
  /** Thin lines between the rows. */
  divided?: boolean;
  label?: string;
  className?: string;
}

/**
 * Cards are divided unless told otherwise. Only a labelled group gets the group role, since one
 * without a name tells assistive technology little.
 */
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
