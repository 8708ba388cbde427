/*
 * Draws one direct message as a single button with avatar, name, time, a second line and an unread
 * badge. The row keeps no data of its own: what it shows comes from its props, except that the
 * time text also follows the clock. Flags reach the stylesheet as data attributes.
 */
import { CountBadge } from 'bolm-ui/badge';
import { cx } from 'bolm-ui/cx';
import { LoadingSwitch } from 'bolm-ui/loading-switch';
import { Spinner } from 'bolm-ui/spinner';
import type { ReactNode } from 'react';
import type { AgentState } from '@/lib/records/agents';
import { translate } from '@/lib/texts/translate';
import { useTimeText } from '@/runs/clock';
import { formatListTime } from '@/ui/dates';

interface SidebarDmRowProps {
  avatar: ReactNode;
  name: ReactNode;
  /**
   * Without it the row gets data-short.
   */
  sub?: ReactNode;
  status?: AgentState;
  time?: string;
  active: boolean;
  unread: number;
  muted?: boolean;
  /** The direct message is being created. */
  opening?: boolean;
  className?: string;
  label?: string;
  onClick: () => void;
}

export function SidebarDmRow(props: SidebarDmRowProps) {
  const { avatar, name, sub, status, time, active, unread, muted, opening, className, label, onClick } =
    props;
  // Passed as a function rather than a finished text, so that it can be worked out again as time
  // passes. A message from 22:05 thus turns into "yesterday" after midnight although time hasn't
  // changed.
  const when = useTimeText(() => formatListTime(time));
  return (
    <button
      type="button"
      data-row
      className={cx('d1-dmrow', className)}
      aria-current={active ? 'page' : undefined}
      aria-label={label}
      data-unread={unread > 0 || undefined}
      data-muted={muted || undefined}
      data-short={!sub || undefined}
      onClick={onClick}
    >
      <span className="d1-dmrow-ava">{avatar}</span>
      <span className="d1-dmrow-name">{name}</span>
      <span className="d1-dmrow-time">
        <LoadingSwitch loading={Boolean(opening)} placeholder={<Spinner size={12} />}>
          {when}
        </LoadingSwitch>
      </span>
      <span className="d1-dmrow-sub" data-status={status}>
        {sub}
      </span>
      <span className="d1-dmrow-end">
        <CountBadge mention value={unread} label={translate('org.unreadNotify', { n: unread })} />
      </span>
    </button>
  );
}
