import type { ReactNode } from 'react';
import { cx } from './cx';

interface AvatarProps {
  size?: number;
  /** Initials or an icon, shown if there is no picture. */
  fallback?: ReactNode;
  /** The picture, which covers the fallback. */
  children?: ReactNode;
  shape?: 'circle' | 'square';
  look?: 'person' | 'plain';
  status?: 'online' | 'busy' | 'away' | 'error';
  ring?: boolean;
  className?: string;
}

export function Avatar(props: AvatarProps) {
  const { size = 24, fallback, children, shape = 'circle', look = 'person', status, ring, className } = props;
  return (
    <span
      className={cx('bw-avatar', className)}
      style={{ width: size, height: size, fontSize: Math.max(9, Math.round(size * 0.38)) }}
      data-shape={shape}
      data-look={look}
      data-ring={ring || undefined}
    >
      <span className="bw-avatar-clip">
        {fallback && <span className="bw-avatar-fallback">{fallback}</span>}
        {children}
      </span>
      {status && <span className="bw-avatar-status" data-status={status} />}
    </span>
  );
}

interface AvatarStackProps {
  children: ReactNode[];
  /** The number of avatars that are left out, shown after the last one. */
  more?: number;
  className?: string;
}

export function AvatarStack({ children, more = 0, className }: AvatarStackProps) {
  return (
    <span className={cx('bw-avatar-stack', className)}>
      {children.map((child, i) => (
        <span key={i}>{child}</span>
      ))}
      {more > 0 && <span className="bw-avatar-more">+{more}</span>}
    </span>
  );
}
