import { Dialog, type DialogProps } from 'bolm-ui/dialog';
import type { ReactNode } from 'react';
import './dialog-shell.css';

/** `screen-max` fills the window. Without a size, the dialog has the UI kit's default width. */
type DialogSize = 'wide' | 'screen' | 'screen-max';

interface DialogShellProps
  extends Pick<DialogProps, 'title' | 'footer' | 'footerStart' | 'more' | 'onClose' | 'onEscapeKeyDown'> {
  subtitle?: ReactNode;
  size?: DialogSize;
  children?: ReactNode;
}

/** A dialog that is open as long as it is rendered. */
export const DialogShell = ({ subtitle, size, children, ...rest }: DialogShellProps) => (
  <Dialog {...rest} description={subtitle}>
    <div className="dialog-shell" data-size={size}>
      {children}
    </div>
  </Dialog>
);
