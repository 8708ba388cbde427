import type { CSSProperties } from 'react';
import { cx } from './cx';

export interface SkeletonProps {
  w?: number | string;
  h?: number | string;
  r?: number;
  className?: string;
  style?: CSSProperties;
}

/** A placeholder for loading content. Its container has to tell assistive technology that something is loading. */
export function Skeleton({ w = '100%', h = 10, r = 4, className, style }: SkeletonProps) {
  return (
    <span
      aria-hidden
      className={cx('bw-sk', className)}
      style={{ width: w, height: h, borderRadius: r, ...style }}
    />
  );
}
