import { type ComponentProps, type ReactNode, useState } from 'react';
import { cx } from './cx';
import { Field, type FieldFrameProps } from './field';
import { Icon, type IconProps } from './icon';
import { IconButton } from './icon-button';
import { useKitText } from './texts';

interface TextFieldProps extends FieldFrameProps, Omit<ComponentProps<'input'>, 'size'> {
  icon?: IconProps['name'];
  /** Stands inside the frame, behind the text: a unit, a button, a key hint. */
  end?: ReactNode;
  size?: 'sm' | 'md' | 'lg';
  mono?: boolean;
}

/** A labelled line of text. A field of type `password` brings its own button to show the text. */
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
              onClick={() => setShown(!shown)}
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
 * React copies every letter into the element's default text too, and with each such copy the browser begins a new step
 * of undo.
 */
function keepStepsOfUndo(box: HTMLElement | null): void {
  const field = box?.querySelector('textarea');
  if (field)
    Object.defineProperty(field, 'defaultValue', { configurable: true, get: () => field.value, set() {} });
}

/** A labelled box of text that grows with what is written, up to its maximum height. */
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
