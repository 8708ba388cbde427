import { Button as KitButton, type ButtonProps as KitButtonProps } from 'bolm-ui/button';
import { cx } from 'bolm-ui/cx';

export interface ButtonProps extends Omit<KitButtonProps, 'variant' | 'size'> {
  v?: 'primary' | 'secondary' | 'soft' | 'ghost';
  size?: 'sm';
}

/** The page's button: the kit's, under the class names that the pages' styles know. */
export function Button({ v = 'secondary', size, className, ...rest }: ButtonProps) {
  return (
    <KitButton
      {...rest}
      variant={v}
      size={size}
      className={cx('ac-btn', `ac-btn--${v}`, size && `ac-btn--${size}`, className)}
    />
  );
}
