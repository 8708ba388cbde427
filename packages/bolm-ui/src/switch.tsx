/*
 * Wraps the Radix switch as a controlled component: a click only reports the wanted value through
 * `onChange`, and the switch moves once the caller passes it back as `on`. The surrounding
 * `RowExplanation` context supplies its accessible description.
 */
import { Switch as Radix } from 'radix-ui';
import { useContext } from 'react';
import { RowExplanation } from './row-explanation';

interface SwitchProps {
  on: boolean;
  onChange: (on: boolean) => void;
  /** Accessible name. Not needed if a `label` element refers to `id`. */
  label?: string;
  id?: string;
  disabled?: boolean;
}

export function Switch({ on, onChange, label, id, disabled }: SwitchProps) {
  return (
    <Radix.Root
      className="bw-switch"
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
