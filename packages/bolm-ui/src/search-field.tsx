import { type ComponentProps, type ReactNode, useImperativeHandle, useLayoutEffect, useRef } from 'react';
import { cx } from './cx';
import { Icon } from './icon';
import { IconButton } from './icon-button';
import { isFocusFree } from './return-focus';
import { useKitText } from './texts';

interface SearchFieldProps extends Omit<ComponentProps<'input'>, 'value' | 'onChange' | 'size'> {
  value: string;
  onChange: (value: string) => void;
  /** Placeholder and accessible name. */
  placeholder: string;
  /** Shown while the field is empty, such as a keyboard shortcut. */
  end?: ReactNode;
  clearLabel?: string;
}

export function SearchField(props: SearchFieldProps) {
  const { value, onChange, placeholder, end, clearLabel, className, ref: outer, ...rest } = props;
  const input = useRef<HTMLInputElement>(null);
  // The empty dependency list keeps a `ref` function from being called on every render.
  useImperativeHandle(outer, () => input.current as HTMLInputElement, []);
  const wasFilled = useRef(false);
  useLayoutEffect(() => {
    // The button that cleared the search has disappeared. The person is about to search for something else.
    if (wasFilled.current && !value && isFocusFree()) input.current?.focus();
    wasFilled.current = value !== '';
  }, [value]);
  const text = useKitText();
  const clear = () => {
    onChange('');
    input.current?.focus();
  };
  return (
    <div className={cx('bw-search bw-input-wrap', className)} data-filled={value ? true : undefined}>
      <Icon name="search" size={14} className="bw-input-icon" />
      <input
        {...rest}
        ref={input}
        className="bw-input"
        // Makes listeners that receive the key press earlier leave Escape to this field.
        data-escape="clears"
        value={value}
        placeholder={placeholder}
        aria-label={placeholder}
        onChange={(event) => onChange(event.target.value)}
        onKeyDown={(event) => {
          rest.onKeyDown?.(event);
          // The first Escape clears the field. If the field is empty, the key press is for the elements around it.
          if (event.key !== 'Escape' || !value || event.defaultPrevented) return;
          event.preventDefault();
          event.stopPropagation();
          clear();
        }}
      />
      {value ? (
        <IconButton
          icon="x"
          size="sm"
          tip={false}
          label={clearLabel ?? text('clearSearch')}
          onClick={clear}
        />
      ) : (
        end
      )}
    </div>
  );
}
