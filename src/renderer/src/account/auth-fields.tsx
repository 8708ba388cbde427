/*
 * Provides the labelled text and password inputs of the account forms. Both wrap their input in
 * `AuthField`, which draws the label, the extra content and the message below. The values stay
 * with the caller: the inputs report plain text through `onChange`, and only the visibility of the
 * password is kept here.
 */
import { Icon } from 'bolm-ui/icon';
import { togglePassword } from 'bolm-ui/toggle-password';
import { type ComponentProps, type ReactNode, useRef, useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { AuthMessage } from './auth-kit';
import { PasswordStrengthMeter } from './password-strength';

interface AuthFieldProps {
  id: string;
  label: string;
  /** Shown at the end of the label's line. */
  top?: ReactNode;
  /** An error message, shown instead of `msg`. */
  error?: string;
  msg?: ReactNode;
}

/**
 * Shared by the message and the input's `aria-describedby`; the two must match for a screen reader
 * to read the error with the field.
 */
const messageId = (id: string) => `${id}-msg`;

function AuthField({ id, label, top, error, msg, children }: AuthFieldProps & { children: ReactNode }) {
  return (
    <div className="bw-field ob-field">
      <label className="bw-label" htmlFor={id}>
        {label}
      </label>
      <div className="bw-input-wrap ob-in" data-invalid={error ? true : undefined}>
        {children}
      </div>
      {/* Placed after the input in the DOM, so that Tab moves from field to field. */}
      {top && <div className="ob-field-top">{top}</div>}
      {error ? (
        <AuthMessage tone="err" id={messageId(id)}>
          {error}
        </AuthMessage>
      ) : (
        msg
      )}
    </div>
  );
}

/**
 * Returns null without an error, because the element with the message id exists only while there
 * is one.
 */
const faulty = (id: string, error?: string) =>
  error ? { 'aria-invalid': true, 'aria-describedby': messageId(id) } : null;

interface TextInputProps extends AuthFieldProps, Omit<ComponentProps<'input'>, 'id' | 'onChange'> {
  onChange: (text: string) => void;
}

/**
 * The order of the props matters. A caller can override `spellCheck`, but not `id`, `className` or
 * the error attributes, which come after the spread.
 */
export function AuthTextField({ id, label, top, error, msg, onChange, ...input }: TextInputProps) {
  return (
    <AuthField {...{ id, label, top, error, msg }}>
      <input
        spellCheck={false}
        {...input}
        {...faulty(id, error)}
        id={id}
        className="bw-input"
        onChange={(event) => onChange(event.currentTarget.value)}
      />
    </AuthField>
  );
}

interface PasswordFieldProps extends AuthFieldProps {
  value: string;
  onChange: (text: string) => void;
  /**
   * Passed on as `autoComplete`, so password managers know whether to fill in a password or
   * suggest one.
   */
  auto: 'current-password' | 'new-password';
  strength?: boolean;
  autoFocus?: boolean;
  placeholder?: string;
}

export function PasswordField(props: PasswordFieldProps) {
  const { id, label, top, error, msg, value, onChange, auto, strength, autoFocus, placeholder } = props;
  const [visible, setVisible] = useState(false);
  const input = useRef<HTMLInputElement>(null);
  // The strength meter needs a non-empty value. It goes in as `msg`, so an error hides the meter
  // too.
  const below = (
    <>
      {strength && value && <PasswordStrengthMeter pw={value} />}
      {msg}
    </>
  );
  return (
    <AuthField {...{ id, label, top, error, msg: below }}>
      <input
        ref={input}
        id={id}
        className="bw-input"
        name="password"
        data-pw="1"
        type={visible ? 'text' : 'password'}
        autoComplete={auto}
        value={value}
        placeholder={placeholder}
        spellCheck={false}
        // biome-ignore lint/a11y/noAutofocus: the address is already filled in, so the password comes next
        autoFocus={autoFocus}
        onChange={(event) => onChange(event.currentTarget.value)}
        {...faulty(id, error)}
      />
      <button
        type="button"
        className="ob-eye"
        aria-label={translate(visible ? 'auth.hidePassword' : 'auth.showPassword')}
        aria-pressed={visible}
        // Keep the caret where the person is typing.
        onMouseDown={(event) => event.preventDefault()}
        onClick={() => togglePassword(input.current!, () => setVisible(!visible))}
      >
        <Icon name={visible ? 'eyeOff' : 'eye'} size={16} />
      </button>
    </AuthField>
  );
}
