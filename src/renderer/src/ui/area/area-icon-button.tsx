/*
 * Gives icon buttons the class of the work areas and limits their sizes to medium and small.
 */
import { cx } from 'bolm-ui/cx';
import { IconButton, type IconButtonProps } from 'bolm-ui/icon-button';

interface AreaIconButtonProps extends Omit<IconButtonProps, 'size' | 'variant'> {
  sm?: boolean;
}

export const AreaIconButton = ({ sm, className, ...rest }: AreaIconButtonProps) => (
  <IconButton {...rest} size={sm ? 'sm' : 'md'} className={cx('ar-ib', sm && 'ar-ib--sm', className)} />
);
