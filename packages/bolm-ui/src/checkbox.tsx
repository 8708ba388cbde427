/*
 * Draws a checkbox with optional visible text and a hint below it. The caller holds the state:
 * `checked` goes in, `onChange` reports what the person wants, and the box changes only when the
 * caller passes the new value back.
 */
import { Checkbox as Radix } from 'radix-ui';
import { type ReactNode, useId } from 'react';
import { cx } from './cx';
import { Icon } from './icon';

interface CheckboxProps {
  /**
   * `mixed` becomes Radix's `indeterminate` and shows a minus. It only goes in: `onChange` reports
   * true or false.
   */
  checked: boolean | 'mixed';
  onChange: (checked: boolean) => void;
  children?: ReactNode;
  /**
   * Shown only together with `children`, as its description.
   */
  sub?: ReactNode;
  /** Accessible name of a checkbox without visible text. */
  label?: string;
  disabled?: boolean;
  className?: string;
}

export function Checkbox(props: CheckboxProps) {
  const { checked, onChange, children, sub, label, disabled, className } = props;
  // Ties the label and, with the suffix `-sub`, the hint to this box.
  const id = useId();
  return (
    <div className={cx('bw-check', className)} data-disabled={disabled || undefined}>
      <Radix.Root
        id={id}
        className="bw-check-box"
        checked={checked === 'mixed' ? 'indeterminate' : checked}
        onCheckedChange={(next) => onChange(next === true)}
        aria-label={label}
        aria-describedby={sub ? `${id}-sub` : undefined}
        disabled={disabled}
      >
        <Radix.Indicator className="bw-check-mark">
          <Icon name={checked === 'mixed' ? 'minus' : 'check'} size={12} />
        </Radix.Indicator>
      </Radix.Root>
      {children && (
        <div className="bw-check-text">
          <label htmlFor={id}>{children}</label>
          {sub && (
            <span className="bw-hint" id={`${id}-sub`}>
              {sub}
            </span>
          )}
        </div>
      )}
    </div>
  );
}
