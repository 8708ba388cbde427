import { Dialog as Radix } from 'radix-ui';
import type { KeyboardEvent as ReactKeyboardEvent, ReactNode } from 'react';
import { cx } from './cx';
import { focusFirstField } from './first-field';
import { IconButton } from './icon-button';
import { usePreventAccidentalClose } from './prevent-accidental-close';
import { useReturnFocus } from './return-focus';
import { useKitText } from './texts';

export interface DialogProps {
  title: ReactNode;
  description?: ReactNode;
  children?: ReactNode;
  /** Called when the person tries to close the dialog: by Escape, the close button or a click outside. */
  onClose: () => void;
  open?: boolean;
  footer?: ReactNode;
  footerStart?: ReactNode;
  /** Controls next to the close button. */
  more?: ReactNode;
  size?: 'sm' | 'md' | 'lg' | 'xl' | 'full';
  /** If false, only the dialog's own content can close it: no Escape, no click outside, no close button. */
  dismissible?: boolean;
  /** `onClose` asks before it discards what the person has written. */
  asks?: boolean;
  closeLabel?: string;
  className?: string;
  onEscapeKeyDown?: (event: KeyboardEvent) => void;
  /** Focuses the dialog itself instead of its first field, for content that people read first. */
  quietFocus?: boolean;
}

/** Makes "select all" select the dialog's text. The browser would also select the page behind it. */
function markAll(event: ReactKeyboardEvent<HTMLElement>): void {
  const isField = (event.target as Element).closest('input,textarea,[contenteditable]');
  if (event.key.toLowerCase() !== 'a' || !(event.ctrlKey || event.metaKey)) return;
  if (isField || event.altKey || event.shiftKey || event.defaultPrevented) return;
  const body = event.currentTarget.querySelector('.bw-dialog-body');
  event.preventDefault();
  if (body) getSelection()?.selectAllChildren(body);
}

export function Dialog(props: DialogProps) {
  const { title, description, children, onClose, open = true, footer, footerStart, more } = props;
  const { size = 'md', dismissible = true, closeLabel, className, onEscapeKeyDown, quietFocus, asks } = props;
  const preventClose = usePreventAccidentalClose(asks);
  const text = useKitText();
  const { remember, onCloseAutoFocus } = useReturnFocus();
  return (
    <Radix.Root open={open} onOpenChange={(next) => next || onClose()}>
      <Radix.Portal>
        <Radix.Overlay className="bw-scrim">
          <Radix.Content
            ref={remember}
            className={cx('bw-dialog', className)}
            data-size={size}
            {...(description ? null : { 'aria-describedby': undefined })}
            onEscapeKeyDown={(event) => {
              onEscapeKeyDown?.(event);
              if (!dismissible) event.preventDefault();
            }}
            onInput={preventClose.onInput}
            onKeyDown={markAll}
            onInteractOutside={(event) => {
              if (!dismissible) event.preventDefault();
              else preventClose.onInteractOutside(event);
            }}
            onCloseAutoFocus={onCloseAutoFocus}
            onOpenAutoFocus={(event) => {
              const dialog = event.currentTarget as HTMLElement;
              if (quietFocus) dialog.focus();
              if (quietFocus || focusFirstField(dialog)) event.preventDefault();
            }}
          >
            <header className="bw-dialog-head">
              <div className="bw-dialog-titles">
                <Radix.Title className="bw-dialog-title">{title}</Radix.Title>
                {description && (
                  <Radix.Description className="bw-dialog-sub">{description}</Radix.Description>
                )}
              </div>
              {more}
              {dismissible && (
                <Radix.Close asChild>
                  <IconButton icon="x" label={closeLabel ?? text('close')} tip={false} />
                </Radix.Close>
              )}
            </header>
            {children && <div className="bw-dialog-body bw-scroll">{children}</div>}
            {(footer || footerStart) && (
              <footer className="bw-dialog-foot">
                {footerStart && <div className="bw-dialog-foot-start">{footerStart}</div>}
                {footer}
              </footer>
            )}
          </Radix.Content>
        </Radix.Overlay>
      </Radix.Portal>
    </Radix.Root>
  );
}
