import type { ReactNode } from 'react';
import { cx } from '../cx';
import { type IconName, iconOr } from '../icon';

interface SystemTileProps {
  icon: IconName | Exclude<ReactNode, string>;
  title: ReactNode;
  detail?: ReactNode;
  time?: string;
  /** The full date and time, shown as a tooltip. */
  timeTitle?: string;
  tone?: 'neutral' | 'waiting' | 'error' | 'ok';
  action?: ReactNode;
  children?: ReactNode;
  id?: string;
  className?: string;
}

/** An event in a conversation that isn't a message. */
export function SystemTile(props: SystemTileProps) {
  const { icon, title, detail, time, timeTitle, tone = 'neutral', action, children, id, className } = props;
  return (
    <div id={id} className={cx('bw-systile', className)} data-tone={tone}>
      <div className="bw-systile-head">
        <span className="bw-systile-icon">{iconOr(icon, 14)}</span>
        <span className="bw-systile-title">{title}</span>
        {detail && <span className="bw-systile-detail">{detail}</span>}
        {time && (
          // The conversation tells screen readers the time, with its day.
          <time title={timeTitle} aria-hidden>
            {time}
          </time>
        )}
        {action}
      </div>
      {children && <div className="bw-systile-body">{children}</div>}
    </div>
  );
}
