import { cx } from 'bolm-ui/cx';
import { Icon } from 'bolm-ui/icon';
import type { IconName } from 'bolm-ui/icon-names';
import type { ComponentProps } from 'react';
import { translate } from '@/lib/texts/translate';
import './texts';

interface FilterChipProps extends Omit<ComponentProps<'button'>, 'value'> {
  label: string;
  /** The filter's value while it is on. */
  value?: string;
  on?: boolean;
  icon?: IconName;
  expanded?: boolean;
  onClear?: () => void;
}

/** The button of a filter, which opens its choices. The cross clears the filter. */
export function FilterChip(props: FilterChipProps) {
  const { label, value, on, icon, expanded, onClear, className, ...rest } = props;
  return (
    <span className="ar-fchip-wrap">
      <button
        type="button"
        {...rest}
        className={cx('ar-fchip', className)}
        aria-haspopup="dialog"
        aria-expanded={expanded}
        data-on={on || undefined}
        data-clear={(on && onClear && true) || undefined}
      >
        {icon && <Icon name={icon} size={13} />}
        {label}
        {value && <b>{value}</b>}
        {!(on && onClear) && <Icon name="chevronDown" size={12} />}
      </button>
      {on && onClear && (
        // Beside the chip instead of in it, because buttons can't be nested.
        <button type="button" className="ar-fchip-x" aria-label={translate('ar.reset')} onClick={onClear}>
          <Icon name="x" size={12} />
        </button>
      )}
    </span>
  );
}
