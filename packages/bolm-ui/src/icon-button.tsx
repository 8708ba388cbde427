/*
 * Draws a button that shows only an icon, wrapped in a tooltip. Since there is no visible text,
 * `label` is required and becomes the accessible name.
 */
import type { ComponentProps } from 'react';
import { cx } from './cx';
import { Icon, type IconProps } from './icon';
import { Spinner } from './spinner';
import { Tooltip, type TooltipProps } from './tooltip';

export interface IconButtonProps extends Omit<ComponentProps<'button'>, 'children'> {
  icon: IconProps['name'];
  /** Accessible name, and the tooltip unless `tip` says otherwise. */
  label: string;
  /**
   * Replaces the tooltip's text only, and `false` passes it an empty label. The accessible name
   * stays `label` in both cases.
   */
  tip?: string | false;
  shortcut?: string;
  tipSide?: TooltipProps['side'];
  size?: 'sm' | 'md' | 'lg';
  variant?: 'ghost' | 'soft' | 'primary' | 'danger';
  /** Shown as pressed, for a toggle. */
  active?: boolean;
  loading?: boolean;
}

/**
 * `rest` is spread after `type` and `aria-pressed`, so callers can override those two, but before
 * the name, busy and disabled attributes, which they can't. Loading also disables the button.
 */
export function IconButton({
  icon,
  label,
  tip,
  shortcut,
  tipSide,
  size = 'md',
  variant = 'ghost',
  active,
  loading,
  disabled,
  className,
  ...rest
}: IconButtonProps) {
  const iconSize = size === 'lg' ? 18 : 16;
  return (
    <Tooltip label={tip === false ? '' : (tip ?? label)} shortcut={shortcut} side={tipSide}>
      <button
        type="button"
        aria-pressed={active}
        {...rest}
        aria-label={label}
        aria-busy={loading || undefined}
        disabled={disabled || loading}
        className={cx('bw-icon-btn', className)}
        data-size={size}
        data-variant={variant}
        data-busy={loading || undefined}
      >
        {loading ? <Spinner size={14} label="" /> : <Icon name={icon} size={iconSize} />}
      </button>
    </Tooltip>
  );
}
