import type { ComponentProps, ReactNode } from 'react';
import { cx } from '../cx';
import { IconButton, type IconButtonProps } from '../icon-button';

interface HoverBarProps {
  /** Accessible name of the group of actions. */
  label: string;
  children?: ReactNode;
  time?: string;
  /** The full date and time, shown as a tooltip. */
  title?: string;
}

/** Time and actions of a message. They appear while the pointer or the focus is in its `data-hoverbar-row`. */
export function HoverBar({ label, children, time, title }: HoverBarProps) {
  return (
    <div className="bw-hoverbar">
      {time && (
        // The message itself tells screen readers its time.
        <time title={title} aria-hidden>
          {time}
        </time>
      )}
      {children && (
        // biome-ignore lint/a11y/useSemanticElements: a fieldset is for forms
        <div role="group" aria-label={label} className="bw-hoverbar-actions">
          {children}
        </div>
      )}
    </div>
  );
}

interface HoverActionProps extends Omit<IconButtonProps, 'size' | 'variant'> {
  /** Looks unavailable, but still takes clicks, so that it can explain why. */
  blocked?: boolean;
}

export const HoverAction = ({ blocked, ...rest }: HoverActionProps) => (
  <IconButton {...rest} size="sm" tipSide="bottom" aria-disabled={blocked || undefined} />
);

interface RepliesButtonProps extends Omit<ComponentProps<'button'>, 'children'> {
  label: string;
  avatars?: ReactNode;
}

export const RepliesButton = ({ label, avatars, className, ...rest }: RepliesButtonProps) => (
  <button type="button" {...rest} className={cx('bw-replies', className)}>
    {avatars}
    {label}
  </button>
);
