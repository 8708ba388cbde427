import { Switch as Radix } from 'radix-ui';
import { useContext } from 'react';
import { cx } from './cx';
import { RowExplanation } from './row-explanation';

interface SwitchProps {
  on: boolean;
  onChange: (on: boolean) => void;
  /** Accessible name; not needed where a label element names it through `id`. */
  label?: string;
  id?: string;
  disabled?: boolean;
  className?: string;
}

export function Switch({ on, onChange, label, id, disabled, className }: SwitchProps) {
  return (
    <Radix.Root
      className={cx('bw-switch', className)}
      checked={on}
      onCheckedChange={onChange}
      aria-label={label}
      aria-describedby={useContext(RowExplanation)}
      id={id}
      disabled={disabled}
    >
      <Radix.Thumb className="bw-switch-thumb" />
    </Radix.Root>
  );
}
