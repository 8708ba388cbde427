/*
 * Asks the person to confirm an action, in a modal alert dialog around a form. Confirming submits
 * the form, which calls `onConfirm` if the typed name, where one is required, matches and nothing
 * is in progress. While busy, the dialog can't be cancelled. It doesn't close itself after
 * confirming: the caller does that by changing `open` or no longer rendering it.
 */
import { AlertDialog as Radix } from 'radix-ui';
import { type ReactNode, useState } from 'react';
import { Button } from './button';
import { ConsentButton } from './consent-button';
import { Icon, type IconProps } from './icon';
import { useReturnFocus } from './return-focus';
import { TextField } from './text-field';
import { useKitText } from './texts';

export interface ConfirmDialogProps {
  title: ReactNode;
  children?: ReactNode;
  confirm: string;
  /** If it returns a promise, the dialog is busy until that settles. */
  onConfirm: () => unknown;
  /**
   * Called when the person cancels, such as with Escape, but not after `onConfirm`.
   */
  onClose: () => void;
  open?: boolean;
  /**
   * For work that the caller tracks itself. The dialog is busy if either this or a promise from
   * `onConfirm` says so.
   */
  busy?: boolean;
  error?: ReactNode;
  mark?: IconProps['name'];
  /** Shown instead of the icon, such as an agent's avatar. */
  art?: ReactNode;
  /** The person must type this name before they can confirm. */
  typeName?: string;
  /**
   * Replaces the kit's own text, in which `{name}` stands for `typeName`.
   */
  typeLabel?: string;
  /**
   * Text of a further button beside the two answers. It appears only together with `onAlt`.
   */
  alt?: string;
  onAlt?: () => void;
  cancel?: string;
  tone?: 'danger' | 'primary';
  /** The person agrees to what someone else prepared. The button then ignores clicks meant for something else. */
  consent?: boolean;
}

/** Makes names comparable: the same letters and spaces can be stored in several ways, but a keyboard types only one. */
const plain = (name: string) => name.normalize('NFKC').replace(/\s+/g, ' ').trim().toLowerCase();

export function ConfirmDialog(props: ConfirmDialogProps) {
  const { title, children, confirm, onConfirm, onClose, open = true, error } = props;
  const { mark = 'alert', art, typeName, typeLabel, alt, onAlt, cancel, tone = 'danger' } = props;
  const [typed, setTyped] = useState('');
  const [working, setWorking] = useState(false);
  const busy = props.busy || working;
  const text = useKitText();
  const { remember, onCloseAutoFocus } = useReturnFocus();
  const Confirm = props.consent ? ConsentButton : Button;
  // Ready at once if no name is required. Otherwise " team  one" matches "Team One", because case
  // and extra spaces don't count.
  const ready = !typeName || plain(typed) === plain(typeName);
  const work = async () => {
    const done = onConfirm();
    // Without a promise there is nothing to wait for, so the dialog doesn't become busy.
    if (!(done instanceof Promise)) return;
    setWorking(true);
    // Also runs if the promise is rejected, so the person can try again or cancel. The message for
    // a failure has to come from `error`.
    await done.finally(() => setWorking(false));
  };
  return (
    <Radix.Root
      open={open}
      onOpenChange={(next) => {
        // Radix only asks to close, since `open` is controlled. Ignoring the request while busy
        // keeps the dialog there until the outcome is known.
        if (!next && !busy) onClose();
      }}
    >
      <Radix.Portal>
        <Radix.Overlay className="bw-scrim">
          <Radix.Content
            ref={remember}
            className="bw-dialog bw-confirm"
            data-size="sm"
            data-tone={tone}
            onCloseAutoFocus={onCloseAutoFocus}
            // Focuses the text field instead of the cancel button. The hidden input of a checkbox doesn't count.
            onOpenAutoFocus={(event) => {
              // Takes the first field in the form, so an input in `children` comes before the one
              // for the name.
              const field = (event.currentTarget as HTMLElement).querySelector<HTMLElement>(
                'input:not([aria-hidden])',
              );
              if (!field) return;
              // Otherwise Radix would set its own initial focus after this handler.
              event.preventDefault();
              field.focus();
            }}
          >
            <form
              onSubmit={(event) => {
                // The browser would otherwise send the form and load a page.
                event.preventDefault();
                // Checked here too, because a form can be submitted without a click on its button,
                // such as with Enter in the text field.
                if (ready && !busy) void work();
              }}
            >
              {art ?? (
                <span className="bw-confirm-mark">
                  <Icon name={mark} size={20} />
                </span>
              )}
              <Radix.Title className="bw-dialog-title">{title}</Radix.Title>
              <Radix.Description asChild>
                <div className="bw-confirm-text">{children}</div>
              </Radix.Description>
              {typeName && (
                <TextField
                  label={typeLabel ?? text('typeName').replace('{name}', typeName)}
                  placeholder={typeName}
                  value={typed}
                  onChange={(event) => setTyped(event.target.value)}
                  autoComplete="off"
                  spellCheck={false}
                />
              )}
              {error && (
                <p className="bw-hint" data-tone="error" role="alert">
                  {error}
                </p>
              )}
              <div className="bw-confirm-actions">
                {alt && onAlt && (
                  <Button variant="ghost" onClick={onAlt} disabled={busy} className="bw-confirm-alt">
                    {alt}
                  </Button>
                )}
                <div className="bw-confirm-answers">
                  <Radix.Cancel asChild>
                    <Button disabled={busy}>{cancel ?? text('cancel')}</Button>
                  </Radix.Cancel>
                  <Confirm type="submit" variant={tone} loading={busy} disabled={!ready}>
                    {confirm}
                  </Confirm>
                </div>
              </div>
            </form>
          </Radix.Content>
        </Radix.Overlay>
      </Radix.Portal>
    </Radix.Root>
  );
}
