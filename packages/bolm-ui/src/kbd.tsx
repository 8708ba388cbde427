/*
 * Renders its children in a `kbd` element, with `className` added to `bw-kbd`.
 */
import type { ReactNode } from 'react';
import { cx } from './cx';

export function Kbd({ children, className }: { children: ReactNode; className?: string }) {
  return <kbd className={cx('bw-kbd', className)}>{children}</kbd>;
}
