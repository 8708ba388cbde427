/*
 * Provides building blocks for sidebar lists: a plain row, a titled section and a direct message
 * row. They hold no application state, so callers pass in texts, flags and click handlers. Both
 * kinds of row are buttons with data-row, and they express their flags through aria-current and
 * data attributes.
 */
import { CountBadge } from 'bolm-ui/badge';
import { cx } from 'bolm-ui/cx';
import { Icon } from 'bolm-ui/icon';
import { IconButton } from 'bolm-ui/icon-button';
import { type ReactNode, useId } from 'react';
import { translate } from '@/lib/texts/translate';
import type { AgentState } from '@/store/records';
import { formatListTime } from '@/ui/dates';

interface SidebarRowProps {
  /**
   * A string is taken as the name of an icon and drawn at size 15. Anything else is rendered as it
   * is.
   */
  icon: ReactNode;
  label: string;
  /** Accessible name where the label doesn't say everything. */
  name?: string;
  current?: boolean;
  unread?: boolean;
  /**
   * Rendered inside the row's button, after the label, so it must not contain a control of its
   * own.
   */
  end?: ReactNode;
  className?: string;
  tour?: string;
  onClick: () => void;
}

/**
 * The accessible name has three cases. A given name is used as it is, so it has to mention unread
 * content itself. Otherwise an unread row gets its label plus the unread text, such as "general,
 * New activity". A row that is neither has no aria-label and is read by its visible content.
 */
export function SidebarRow(props: SidebarRowProps) {
  const { icon, label, name, current, unread, end, className, tour, onClick } = props;
  return (
    <button
      type="button"
      data-row
      className={cx('side-row', className)}
      aria-current={current ? 'page' : undefined}
      aria-label={name ?? (unread ? `${label}, ${translate('org.unreadDot')}` : undefined)}
      data-unread={unread || undefined}
      data-tour={tour}
      onClick={onClick}
    >
      <span className="side-row-icon">
        {typeof icon === 'string' ? <Icon name={icon} size={15} /> : icon}
      </span>
      <span className="side-row-label">{label}</span>
      {end}
    </button>
  );
}

interface SidebarSectionProps {
  title: string;
  /**
   * Without it the header shows the title alone. The label is the button's only text, because the
   * button shows just a plus.
   */
  add?: { label: string; onClick: () => void };
  tour?: string;
  children: ReactNode;
}

export function SidebarSection({ title, add, tour, children }: SidebarSectionProps) {
  // Ties the section to its heading. A generated id stays unique when several sections are on the
  // page at once.
  const id = useId();
  return (
    <section className="side-section" aria-labelledby={id} data-tour={tour}>
      <header>
        <h2 id={id}>{title}</h2>
        {add && <IconButton icon="plus" size="sm" label={add.label} tipSide="right" onClick={add.onClick} />}
      </header>
      {children}
    </section>
  );
}

export interface SidebarDmRowProps {
  avatar: ReactNode;
  name: ReactNode;
  sub?: ReactNode;
  status?: AgentState;
  time?: string;
  active: boolean;
  unread: number;
  muted?: boolean;
  className?: string;
  label?: string;
  onClick: () => void;
}

/** A direct message: who, since when, what they are doing, and what is new. */
export function SidebarDmRow(props: SidebarDmRowProps) {
  // React writes false into a data attribute as the text "false", which a selector like
  // [data-unread] would still match. The flags below therefore fall back to undefined, which
  // leaves the attribute out.
  const { avatar, name, sub, status, time, active, unread, muted, className, label, onClick } = props;
  return (
    <button
      type="button"
      data-row
      className={cx('d1-dmrow', className)}
      aria-current={active ? 'page' : undefined}
      aria-label={label}
      data-unread={unread > 0 || undefined}
      data-muted={muted || undefined}
      onClick={onClick}
    >
      <span className="d1-dmrow-ava">{avatar}</span>
      <span className="d1-dmrow-name">{name}</span>
      <span className="d1-dmrow-time">{formatListTime(time)}</span>
      <span className="d1-dmrow-sub" data-status={status}>
        {sub}
      </span>
      <span className="d1-dmrow-end">
        <CountBadge mention value={unread} label={translate('org.unreadNotify', { n: unread })} />
      </span>
    </button>
  );
}
