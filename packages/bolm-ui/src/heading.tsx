/*
 * Renders a title with an optional intro and controls beside it.
 */
import type { ReactNode } from 'react';
import { cx } from './cx';

interface HeadingProps {
  children: ReactNode;
  level?: 'page' | 'group';
  intro?: ReactNode;
  /** Controls next to the title. */
  aside?: ReactNode;
  id?: string;
  className?: string;
}

/**
 * `level` sets both the tag and the styling: 'page' gives an `h1`, 'group' an `h2`. The `id` goes
 * on the title itself, so `aria-labelledby` can refer to it.
 */
export function Heading({ children, level = 'group', intro, aside, id, className }: HeadingProps) {
  const Title = level === 'page' ? 'h1' : 'h2';
  return (
    <div className={cx('bw-heading', className)} data-level={level}>
      <div className="bw-heading-text">
        <Title id={id}>{children}</Title>
        {intro && <p>{intro}</p>}
      </div>
      {aside && <div className="bw-heading-aside">{aside}</div>}
    </div>
  );
}
