import { type ComponentProps, useRef } from 'react';
import { cx } from './cx';
import { Icon, type IconProps } from './icon';
import { Spinner } from './spinner';

export interface ButtonProps extends ComponentProps<'button'> {
  variant?: 'primary' | 'secondary' | 'soft' | 'ghost' | 'danger';
  size?: 'sm' | 'md' | 'lg';
  icon?: IconProps['name'];
  iconEnd?: IconProps['name'];
  /** Disables the button and shows a spinner, without fading the button. */
  loading?: boolean;
  /** The button fills the width of its container. */
  wide?: boolean;
}

export function Button({
  variant = 'secondary',
  size = 'md',
  icon,
  iconEnd,
  loading = false,
  wide,
  disabled,
  className,
  children,
  onClick,
  ...rest
}: ButtonProps) {
  const iconSize = size === 'sm' ? 14 : 16;
  const worked = useRef(false);
  if (loading) worked.current = true;
  /** Ignores the second half of a double click if it would repeat work whose result the person hasn't read yet. */
  const press: ButtonProps['onClick'] = (event) => {
    if (event.detail !== 2) worked.current = false;
    if (worked.current) event.preventDefault();
    else onClick?.(event);
  };
  return (
    <button
      type="button"
      {...rest}
      onClick={press}
      className={cx('bw-btn', className)}
      data-variant={variant}
      data-size={size}
      data-wide={wide || undefined}
      data-busy={loading || undefined}
      aria-busy={loading || undefined}
      disabled={disabled || loading}
    >
      {loading ? <Spinner size={14} label="" /> : icon && <Icon name={icon} size={iconSize} />}
      {children}
      {iconEnd && <Icon name={iconEnd} size={iconSize} />}
    </button>
  );
}
