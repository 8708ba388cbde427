/*
 * Provides the parts of a sidebar: an entry with its counts, a titled section and a placeholder
 * for loading. They keep no state; which entry is current or unread comes from the caller.
 */
import type { ComponentProps, ReactNode } from 'react';
import { CountBadge } from './badge';
import { cx } from './cx';
import { type IconName, iconOr } from './icon';
import { IconButton } from './icon-button';
import { Skeleton } from './skeleton';
import { useKitText } from './texts';

export interface SidebarItemProps extends Omit<ComponentProps<'button'>, 'children'> {
  /**
   * Excluding plain strings lets the type checker catch a misspelled icon name, which would
   * otherwise pass as text.
   */
  icon: IconName | Exclude<ReactNode, string>;
  label: ReactNode;
  current?: boolean;
  unread?: boolean;
  /** The number of messages that need the person, such as mentions. */
  count?: number;
  /** The number of failures. `alertsLabel` describes it to assistive technology. */
  alerts?: number;
  alertsLabel?: string;
  end?: ReactNode;
}

export function SidebarItem(props: SidebarItemProps) {
  // The remaining props are spread before `aria-current` and `data-unread`, so they can't override
  // these. Both counts default to 0, and the unread dot needs a `count` of 0: an unread entry with
  // 3 mentions shows the badge instead of the dot.
  const { icon, label, current, unread, count = 0, alerts = 0, alertsLabel, end, className, ...rest } = props;
  return (
    <button
      type="button"
      {...rest}
      className={cx('bw-sidebar-item', className)}
      aria-current={current ? 'page' : undefined}
      data-unread={unread || undefined}
    >
      <span className="bw-sidebar-icon">{iconOr(icon)}</span>
      <span className="bw-sidebar-label">{label}</span>
      <CountBadge value={alerts} tone="error" label={alertsLabel} />
      <CountBadge value={count} mention />
      {unread && count === 0 && <span className="bw-sidebar-dot" />}
      {end}
    </button>
  );
}

interface SidebarSectionProps {
  title: string;
  addLabel?: string;
  /**
   * The button appears only together with `addLabel`, which names it.
   */
  onAdd?: () => void;
  /** Marks the section for the product tour. */
  tour?: string;
  children: ReactNode;
}

export function SidebarSection({ title, addLabel, onAdd, tour, children }: SidebarSectionProps) {
  return (
    <section className="bw-sidebar-section" aria-label={title} data-tour={tour}>
      <header>
        <h2>{title}</h2>
        {onAdd && addLabel && <IconButton icon="plus" size="sm" label={addLabel} onClick={onAdd} />}
      </header>
      {children}
    </section>
  );
}

/**
 * Each width is also its row's React key, so no number may appear twice.
 */
const WIDTHS = [96, 132, 74, 118, 88, 140, 104, 82];

export function SidebarSkeleton() {
  const text = useKitText();
  // The bars are hidden from assistive technology, so the hidden text has to announce the loading.
  return (
    <div className="bw-sidebar-sk" role="status" aria-busy>
      <span className="bw-sr">{text('loading')}</span>
      {WIDTHS.map((width) => (
        <div key={width}>
          <Skeleton w={16} h={16} r={5} />
          <Skeleton w={width} />
        </div>
      ))}
    </div>
  );
}
