import type { CSSProperties } from 'react';
import { cx } from './cx';

export interface SkeletonProps {
  w?: number | string;
  h?: number | string;
  r?: number;
  className?: string;
  style?: CSSProperties;
}

/** A still block in the place of what is loading. Its container says that something loads. */
export function Skeleton({ w = '100%', h = 10, r = 4, className, style }: SkeletonProps) {
  return (
    <span
      aria-hidden
      className={cx('bw-sk', className)}
      style={{ width: w, height: h, borderRadius: r, ...style }}
    />
  );
}
