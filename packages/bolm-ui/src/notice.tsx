import type { ReactNode } from 'react';
import { announceStatus } from './announce';
import { cx } from './cx';
import { Icon, type IconProps } from './icon';

interface NoticeProps {
  children: ReactNode;
  tone?: 'info' | 'warn' | 'error' | 'ok' | 'neutral';
  icon?: IconProps['name'];
  /** A button or link at the end. */
  action?: ReactNode;
  /** `alert` for an error that has just occurred, `status` for any other change. */
  role?: 'alert' | 'status';
  className?: string;
}

const ICONS = { info: 'info', warn: 'alert', error: 'alert', ok: 'check', neutral: 'info' } as const;

/** Scrolls to the notice in a dialog or inside `data-shows-alerts`, where it may be outside the visible part. */
function bringIntoSight(notice: HTMLElement | null): void {
  if (notice?.closest('[role=dialog],[data-shows-alerts]')) notice.scrollIntoView({ block: 'nearest' });
}

const REFS = { alert: bringIntoSight, status: announceStatus };

export function Notice({ children, tone = 'neutral', icon, action, role, className }: NoticeProps) {
  return (
    <div ref={role && REFS[role]} className={cx('bw-notice', className)} data-tone={tone} role={role}>
      <Icon name={icon ?? ICONS[tone]} />
      <div className="bw-notice-text">{children}</div>
      {action && <div className="bw-notice-action">{action}</div>}
    </div>
  );
}
