import { type ComponentProps, type ReactNode, useState } from 'react';
import { cx } from './cx';
import { Field, type FieldFrameProps } from './field';
import { Icon, type IconProps } from './icon';
import { IconButton } from './icon-button';
import { useKitText } from './texts';
import { togglePassword } from './toggle-password';

interface TextFieldProps extends FieldFrameProps, Omit<ComponentProps<'input'>, 'size'> {
  icon?: IconProps['name'];
  /** Shown after the text, inside the frame: a unit, a button, a keyboard shortcut. */
  end?: ReactNode;
  size?: 'sm' | 'md' | 'lg';
  mono?: boolean;
}

/** A labelled single-line text field. With the type `password`, it has a button that shows the text. */
export function TextField(props: TextFieldProps) {
  const {
    label,
    hint,
    error,
    quietLabel,
    className,
    icon,
    end,
    size = 'md',
    mono,
    id,
    type,
    ...input
  } = props;
  const [shown, setShown] = useState(false);
  const text = useKitText();
  const password = type === 'password';
  return (
    <Field {...{ label, hint, error, quietLabel, className, id }}>
      {(control) => (
        <div
          className={cx('bw-input-wrap')}
          data-size={size}
          data-invalid={error || input['aria-invalid'] ? true : undefined}
          data-disabled={input.disabled || undefined}
        >
          {icon && <Icon name={icon} size={16} className="bw-input-icon" />}
          <input
            {...input}
            {...control}
            type={password && shown ? 'text' : type}
            className="bw-input"
            data-mono={mono || undefined}
          />
          {end}
          {password && (
            <IconButton
              icon={shown ? 'eyeOff' : 'eye'}
              label={text(shown ? 'hidePassword' : 'showPassword')}
              size="sm"
              disabled={input.disabled}
              // Keep the caret where the person is typing.
              onMouseDown={(event) => event.preventDefault()}
              onClick={({ currentTarget }) =>
                togglePassword(currentTarget.parentElement!.querySelector('input')!, () => setShown(!shown))
              }
            />
          )}
        </div>
      )}
    </Field>
  );
}

interface TextAreaProps extends FieldFrameProps, ComponentProps<'textarea'> {
  mono?: boolean;
}

/**
 * Ignores changes of `defaultValue`. React copies every typed letter into it, and the browser then begins a new undo
 * step each time.
 */
function keepStepsOfUndo(box: HTMLElement | null): void {
  const field = box?.querySelector('textarea');
  if (field)
    Object.defineProperty(field, 'defaultValue', { configurable: true, get: () => field.value, set() {} });
}

/** A labelled multi-line text field. It grows with its text, up to a maximum height. */
export function TextArea({ label, hint, error, quietLabel, className, id, mono, ...input }: TextAreaProps) {
  return (
    <Field {...{ label, hint, error, quietLabel, className, id }}>
      {(control) => (
        <div
          ref={keepStepsOfUndo}
          className="bw-input-wrap"
          data-area
          data-invalid={error || input['aria-invalid'] ? true : undefined}
          data-disabled={input.disabled || undefined}
        >
          <textarea rows={3} {...input} {...control} className="bw-input" data-mono={mono || undefined} />
        </div>
      )}
    </Field>
  );
}
