/*
 * Draws a row of buttons for choosing one value, as a radio group or as a tab list. The value
 * belongs to the caller: a click reports through `onChange`, and the marking moves only when the
 * new `value` comes back. Keys take the same path, because they focus another button and click it.
 * The content that tabs switch is up to the caller.
 */
import { type KeyboardEvent, type ReactNode, useContext } from 'react';
import { cx } from './cx';
import { Icon, type IconProps } from './icon';
import { RowExplanation } from './row-explanation';

interface SegmentedOption<V extends string> {
  value: V;
  label: ReactNode;
  icon?: IconProps['name'];
  /** A count next to the label. */
  n?: number;
  dot?: boolean;
  /** A dividing line before this option. */
  split?: boolean;
  disabled?: boolean;
  /** Accessible name, if the label isn't text. */
  name?: string;
}

export interface SegmentedProps<V extends string> {
  options: readonly SegmentedOption<V>[];
  value: V;
  onChange: (value: V) => void;
  label: string;
  /** `choice` selects a value, `tabs` switch the content below. */
  kind?: 'choice' | 'tabs';
  fill?: boolean;
  size?: 'sm' | 'md';
  disabled?: boolean;
  className?: string;
}

/**
 * Other keys give `undefined`, so the handler can tell them from a move.
 */
const STEPS: Record<string, number> = { ArrowRight: 1, ArrowDown: 1, ArrowLeft: -1, ArrowUp: -1 };

export function Segmented<V extends string>(props: SegmentedProps<V>) {
  const { options, value, onChange, label, kind = 'choice', fill, size = 'md', disabled, className } = props;
  const tabs = kind === 'tabs';
  // False if the value matches no option or a disabled one. The first button then gets a Tab stop,
  // so that the group can be reached before anything is chosen.
  const chosen = options.some((option) => option.value === value && !option.disabled);

  // There is one Tab stop. The arrow keys move and select, as in a native group of radio buttons.
  const onKeyDown = (event: KeyboardEvent<HTMLDivElement>) => {
    // Read from the page at each key press, in the order shown. Disabled buttons are left out, so
    // the arrows jump over them.
    const buttons = [...event.currentTarget.querySelectorAll<HTMLButtonElement>('button:not(:disabled)')];
    const at = buttons.indexOf(event.target as HTMLButtonElement);
    const step = STEPS[event.key];
    let next: HTMLButtonElement | undefined;
    // Adding the length keeps the index from going negative. With 3 buttons, left from the first
    // gives (0 - 1 + 3) % 3 = 2, the last; right from the last gives (2 + 1 + 3) % 3 = 0.
    if (step && at >= 0) next = buttons[(at + step + buttons.length) % buttons.length];
    else if (event.key === 'Home') next = buttons[0];
    else if (event.key === 'End') next = buttons.at(-1);
    // Keys without a target, such as Tab, keep their normal effect.
    if (!next) return;
    // Otherwise the arrows, Home and End would scroll the page as well.
    event.preventDefault();
    next.focus();
    next.click();
  };

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useAriaPropsSupportedByRole: the role depends on the kind
    <div
      role={tabs ? 'tablist' : 'radiogroup'}
      aria-label={label}
      aria-describedby={useContext(RowExplanation)}
      aria-disabled={disabled || undefined}
      className={cx('bw-seg', className)}
      data-kind={kind}
      data-size={size}
      data-fill={fill || undefined}
      onKeyDown={onKeyDown}
    >
      {options.map((option, i) => {
        // A click on the option that is already on doesn't call `onChange`.
        const on = option.value === value;
        return (
          <button
            key={option.value}
            type="button"
            role={tabs ? 'tab' : 'radio'}
            {...(tabs ? { 'aria-selected': on } : { 'aria-checked': on })}
            aria-label={option.name}
            tabIndex={on || (!chosen && i === 0) ? 0 : -1}
            data-on={on || undefined}
            data-split={option.split || undefined}
            disabled={disabled || option.disabled}
            onClick={() => on || onChange(option.value)}
          >
            {option.icon && <Icon name={option.icon} size={14} />}
            <span className="bw-seg-label">{option.label}</span>
            {option.n !== undefined && <span className="bw-seg-n">{option.n}</span>}
            {option.dot && <span className="bw-seg-dot" />}
          </button>
        );
      })}
    </div>
  );
}
