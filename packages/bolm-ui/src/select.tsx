/*
 * Puts a Radix select into the kit's field frame. `Field` receives the frame props and the id, and
 * hands back the props that tie the control to it; these go to the trigger. The caller holds the
 * value: Radix reports a choice through `onChange` and shows it once the new `value` arrives.
 */
import { Select as Radix } from 'radix-ui';
import type { ReactNode } from 'react';
import { cx } from './cx';
import { Field, type FieldFrameProps } from './field';
import { Icon, type IconProps } from './icon';

export interface SelectOption<V extends string> {
  value: V;
  /**
   * Plain text, because typing is matched against it. It is also what the closed select shows for
   * the chosen option.
   */
  label: string;
  /**
   * A second line in the list only. It lies outside the item's text, so it neither appears in the
   * closed select nor counts when typing.
   */
  sub?: string;
  icon?: IconProps['name'];
  disabled?: boolean;
}

interface SelectProps<V extends string> extends FieldFrameProps {
  /**
   * An empty string means that nothing is chosen and shows the placeholder. Radix therefore
   * accepts no option with an empty value.
   */
  value: V | '';
  onChange: (value: V) => void;
  options: readonly SelectOption<V>[];
  /** Accessible name, if there is no visible label. */
  name?: string;
  placeholder?: ReactNode;
  size?: 'sm' | 'md';
  disabled?: boolean;
  id?: string;
}

/** A choice from a list. Typing jumps to an option. */
export function Select<V extends string>(props: SelectProps<V>) {
  // What remains in `frame` belongs to `Field`. The field's control props are spread after `name`,
  // so an `aria-label` among them would win.
  const { value, onChange, options, name, placeholder, size = 'md', disabled, id, ...frame } = props;
  return (
    <Field {...frame} id={id}>
      {(control) => (
        <Radix.Root value={value} onValueChange={(next) => onChange(next as V)} disabled={disabled}>
          <Radix.Trigger className={cx('bw-select')} data-size={size} aria-label={name} {...control}>
            <span className="bw-select-value">
              <Radix.Value placeholder={placeholder} />
            </span>
            <Icon name="sort" size={14} className="bw-input-icon" />
          </Radix.Trigger>
          <Radix.Portal>
            <Radix.Content
              className="bw-popover bw-menu"
              position="popper"
              sideOffset={6}
              collisionPadding={8}
              data-select
            >
              <Radix.Viewport>
                {options.map((option) => (
                  <Radix.Item
                    key={option.value}
                    value={option.value}
                    disabled={option.disabled}
                    textValue={option.label}
                    className="bw-menu-item"
                  >
                    {option.icon && <Icon name={option.icon} />}
                    <span className="bw-menu-text">
                      <Radix.ItemText>{option.label}</Radix.ItemText>
                      {option.sub && <span className="bw-menu-sub">{option.sub}</span>}
                    </span>
                    <Radix.ItemIndicator className="bw-menu-check">
                      <Icon name="check" size={14} />
                    </Radix.ItemIndicator>
                  </Radix.Item>
                ))}
              </Radix.Viewport>
            </Radix.Content>
          </Radix.Portal>
        </Radix.Root>
      )}
    </Field>
  );
}
