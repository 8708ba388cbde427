import type { ComponentProps, ReactNode } from 'react';
import { cx } from '../cx';
import { IconButton, type IconButtonProps } from '../icon-button';

interface HoverBarProps {
  /** Accessible name of the group of actions. */
  label: string;
  children?: ReactNode;
  time?: string;
  /** The full time, as a tooltip. */
  title?: string;
}

/** Time and actions of a message, shown while its row, which carries `data-hoverbar-row`, is hovered or focused. */
export function HoverBar({ label, children, time, title }: HoverBarProps) {
  return (
    <div className="bw-hoverbar">
      {time && <time title={title}>{time}</time>}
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
  /** Shown as unavailable, but still able to say why when pressed. */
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
