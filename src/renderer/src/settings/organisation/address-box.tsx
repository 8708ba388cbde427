import { Icon } from 'bolm-ui/icon';
import { isFocusFree } from 'bolm-ui/return-focus';
import { type ClipboardEvent, type KeyboardEvent, useEffect, useRef } from 'react';
import { translate } from '@/lib/texts/translate';
import { afterClick } from '@/ui/after-click';
import { SEPARATOR } from './invite-addresses';

interface AddressBoxProps {
  /** The id and ARIA attributes that connect the input to its label and note. */
  control: { id: string };
  emails: readonly string[];
  typed: string;
  disabled: boolean;
  onTyped: (text: string) => void;
  /** Moves the addresses in a text to the list. Returns false if one of them is invalid. */
  take: (text: string) => boolean;
  onRemove: (email: string) => void;
  onSend: () => void;
}

/** A field for email addresses. Typing a separator, Enter, pasting or leaving the field turns each into a token. */
export function AddressBox(props: AddressBoxProps) {
  const { control, emails, typed, disabled, onTyped, take, onRemove, onSend } = props;
  const input = useRef<HTMLInputElement>(null);
  // A field loses the focus when it is disabled. It gets the focus back if the person has to try again.
  const wasDisabled = useRef(disabled);
  useEffect(() => {
    if (wasDisabled.current && !disabled && isFocusFree()) input.current?.focus();
    wasDisabled.current = disabled;
  }, [disabled]);

  const write = (text: string) => {
    if (SEPARATOR.test(text.slice(-1)) && take(text)) onTyped('');
    else onTyped(text);
  };
  const paste = (event: ClipboardEvent) => {
    const pasted = event.clipboardData.getData('text');
    if (!SEPARATOR.test(pasted.trim())) return;
    event.preventDefault();
    if (take(`${typed} ${pasted}`)) onTyped('');
  };
  const press = (event: KeyboardEvent) => {
    if (event.key === 'Enter') {
      event.preventDefault();
      if (!typed.trim()) onSend();
      else if (take(typed)) onTyped('');
    }
    const last = emails.at(-1);
    if (event.key === 'Backspace' && !typed && last) onRemove(last);
  };

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: a click next to the input focuses it
    // biome-ignore lint/a11y/useKeyWithClickEvents: the Tab key reaches the input itself
    <div
      className="bw-input-wrap address-box"
      data-disabled={disabled || undefined}
      data-invalid={'aria-invalid' in control || undefined}
      onClick={(event) => event.target === event.currentTarget && input.current?.focus()}
    >
      {emails.map((email) => (
        <span key={email} className="address">
          <span>{email}</span>
          <button
            type="button"
            aria-label={translate('s1.invite.remove', { email })}
            disabled={disabled}
            onClick={() => {
              onRemove(email);
              input.current?.focus();
            }}
          >
            <Icon name="x" size={12} />
          </button>
        </span>
      ))}
      <input
        {...control}
        ref={input}
        className="bw-input"
        data-autofocus
        inputMode="email"
        autoComplete="off"
        spellCheck={false}
        disabled={disabled}
        value={typed}
        placeholder={translate(emails.length ? 's1.invite.placeholder' : 's1.invite.placeholderFirst')}
        onChange={(event) => write(event.target.value)}
        onPaste={paste}
        onKeyDown={press}
        onBlur={() => typed.trim() && afterClick(() => take(typed) && onTyped(''))}
      />
    </div>
  );
}
