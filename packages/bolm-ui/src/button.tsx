import { type ComponentProps, useEffect, useRef } from 'react';
import { cx } from './cx';
import { Icon, type IconProps } from './icon';
import { Spinner } from './spinner';

export interface ButtonProps extends ComponentProps<'button'> {
  variant?: 'primary' | 'secondary' | 'soft' | 'ghost' | 'danger';
  size?: 'sm' | 'md' | 'lg';
  icon?: IconProps['name'];
  iconEnd?: IconProps['name'];
  /** The work is under way: disabled and spinning, but not faded. */
  loading?: boolean;
  /** As wide as its place. */
  wide?: boolean;
}

/**
 * A double click is one press. When the first half has been answered already, the second would be another try, which
 * replaces or repeats what the person hasn't read about yet.
 */
function useOnePress(loading: boolean, onClick: ButtonProps['onClick']): ButtonProps['onClick'] {
  const answered = useRef(false);
  useEffect(() => {
    if (!loading) return;
    return () => {
      answered.current = true;
    };
  }, [loading]);
  return (event) => {
    if (event.detail < 2) answered.current = false;
    if (answered.current) event.preventDefault();
    else onClick?.(event);
  };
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
  const press = useOnePress(loading, onClick);
  const iconSize = size === 'sm' ? 14 : 16;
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
