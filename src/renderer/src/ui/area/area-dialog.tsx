import { cx } from 'bolm-ui/cx';
import { focusFirstField } from 'bolm-ui/first-field';
import { IconButton } from 'bolm-ui/icon-button';
import { usePreventAccidentalClose } from 'bolm-ui/prevent-accidental-close';
import { useReturnFocus } from 'bolm-ui/return-focus';
import { Dialog as Radix } from 'radix-ui';
import type { CSSProperties, ReactNode } from 'react';
import { translate } from '@/lib/texts/translate';
import './texts';

interface AreaDialogProps {
  label: string;
  title?: ReactNode;
  /** Shown before the title. */
  head?: ReactNode;
  children: ReactNode;
  foot?: ReactNode;
  onClose: () => void;
  /** Called for Escape and for clicks outside the dialog, if they shouldn't close it but go back a step first. */
  onDismiss?: () => void;
  /** `onClose` asks before it discards what the person has written. */
  asks?: boolean;
  /** The distance from the window's upper edge in pixels. Without it, the dialog is centred. */
  top?: number;
  style?: CSSProperties;
  className?: string;
  /** Hides the dialog while a question is shown in its place. */
  covered?: boolean;
}

/** A dialog of a work area. It is open as long as it is rendered. */
export function AreaDialog(props: AreaDialogProps) {
  const {
    label,
    title,
    head,
    children,
    foot,
    onClose,
    onDismiss = onClose,
    top,
    style,
    className,
    asks,
    covered,
  } = props;
  const preventClose = usePreventAccidentalClose(asks);
  const { remember, onCloseAutoFocus } = useReturnFocus();
  return (
    <Radix.Root open onOpenChange={(open) => open || onDismiss()}>
      <Radix.Portal>
        <Radix.Overlay
          className={cx('ar-scope ar-scrim', top !== undefined && 'ar-scrim--top')}
          data-covered={covered || undefined}
          style={{ paddingTop: top }}
        >
          <Radix.Content
            ref={remember}
            className={cx('ar-dialog', className)}
            style={style}
            aria-describedby={undefined}
            {...preventClose}
            onCloseAutoFocus={onCloseAutoFocus}
            onOpenAutoFocus={(event) => {
              if (focusFirstField(event.currentTarget as HTMLElement)) event.preventDefault();
            }}
          >
            <Radix.Title className="bw-sr">{label}</Radix.Title>
            {(head || title) && (
              <header className="ar-dialog-head">
                {head}
                {title && <h3>{title}</h3>}
                <IconButton icon="x" size="sm" label={translate('ar.close')} tip={false} onClick={onClose} />
              </header>
            )}
            <div className="ar-dialog-body bw-scroll">{children}</div>
            {foot && <footer className="ar-dialog-foot">{foot}</footer>}
          </Radix.Content>
        </Radix.Overlay>
      </Radix.Portal>
    </Radix.Root>
  );
}
