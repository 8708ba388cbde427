import type { ReactNode } from 'react';
import { cx } from '../cx';

interface ChannelHeaderProps {
  /** Shown before the title: an icon, an avatar or a button with an avatar. */
  lead?: ReactNode;
  title: ReactNode;
  onTitle?: () => void;
  /** Shown after the title, such as a runtime's logo. */
  badge?: ReactNode;
  description?: ReactNode;
  /** The members' avatars, shown next to their number. */
  members?: ReactNode;
  memberCount?: number;
  membersLabel?: string;
  membersOpen?: boolean;
  onMembers?: () => void;
  actions?: ReactNode;
  className?: string;
}

export function ChannelHeader(props: ChannelHeaderProps) {
  const { lead, title, onTitle, badge, description, members, memberCount, membersLabel, onMembers } = props;
  return (
    <header className={cx('bw-channel-header', props.className)}>
      {lead}
      <div className="bw-channel-titles">
        <h1 className="bw-channel-title">
          {onTitle ? (
            <button type="button" onClick={onTitle}>
              {title}
            </button>
          ) : (
            <span>{title}</span>
          )}
          {badge}
        </h1>
        {description && <p className="bw-channel-about">{description}</p>}
      </div>
      {(members || memberCount !== undefined) && (
        <button
          type="button"
          className="bw-channel-members"
          aria-label={membersLabel}
          aria-expanded={props.membersOpen}
          onClick={onMembers}
        >
          {members}
          {memberCount}
        </button>
      )}
      {props.actions}
    </header>
  );
}
