import { Button } from 'bolm-ui/button';
import { TextArea, TextField } from 'bolm-ui/text-field';
import { type ReactNode, useState } from 'react';

interface SecretFormProps {
  label: string;
  hint?: ReactNode;
  placeholder?: string;
  submit: string;
  busy: boolean;
  disabled: boolean;
  /** The height in lines, for pasting a whole file of credentials. */
  rows?: number;
  /** Whether this form is the person's next step, not just an alternative. */
  next?: boolean;
  /** Shown beside the submit button. */
  beside?: ReactNode;
  /** Resolves to whether the secret was accepted. The form then clears it. */
  onSubmit: (secret: string) => Promise<boolean>;
}

/** Takes a pasted secret. The text is masked, excluded from autocompletion, and stored nowhere else. */
export function SecretForm(props: SecretFormProps) {
  const { label, hint, placeholder, submit, busy, disabled, rows, next, beside, onSubmit } = props;
  const [secret, setSecret] = useState('');
  const field = {
    label,
    placeholder,
    mono: true,
    value: secret,
    autoFocus: next,
    autoComplete: 'off',
    spellCheck: false,
  };
  return (
    <form
      className="rt-form"
      onSubmit={async (event) => {
        event.preventDefault();
        const text = secret.trim();
        if (text && !disabled && (await onSubmit(text))) setSecret('');
      }}
    >
      {rows ? (
        <TextArea {...field} rows={rows} data-masked onChange={(event) => setSecret(event.target.value)} />
      ) : (
        <TextField {...field} type="password" onChange={(event) => setSecret(event.target.value)} />
      )}
      {hint}
      <div className="rt-actions">
        {beside}
        <Button
          type="submit"
          variant={next ? 'primary' : 'secondary'}
          loading={busy}
          disabled={disabled || !secret.trim()}
        >
          {submit}
        </Button>
      </div>
    </form>
  );
}
