/*
 * Builds the select, the dialog and the simple question of the settings pages from library parts.
 * The question is a SettingsDialog with a ready-made footer, which in turn is a Dialog with fixed
 * sizes.
 */
import { Button } from 'bolm-ui/button';
import { cx } from 'bolm-ui/cx';
import { Dialog } from 'bolm-ui/dialog';
import { Icon } from 'bolm-ui/icon';
import { Menu } from 'bolm-ui/menu';
import type { ReactNode } from 'react';
import { translate } from '@/lib/texts/translate';
import './rows.css';

interface SettingsSelectProps {
  /** The selected value as it is shown. */
  value: ReactNode;
  label: string;
  disabled?: boolean;
  /** `MenuChoice` entries of `bolm-ui/menu`. */
  children: ReactNode;
}

/**
 * The label is part of the button's text, so with the label Theme and the value Dark it reads
 * "Theme: Dark". Disabling affects the trigger, not the entries.
 */
export function SettingsSelect({ value, label, disabled, children }: SettingsSelectProps) {
  return (
    <Menu
      align="end"
      className="d1-ctx"
      label={label}
      trigger={
        <button type="button" className="bw-select settings-select" data-size="sm" disabled={disabled}>
          <span className="bw-sr">{label}: </span>
          <span className="bw-select-value">{value}</span>
          <Icon name="sort" size={14} className="bw-input-icon" />
        </button>
      }
    >
      {children}
    </Menu>
  );
}

interface SettingsDialogProps {
  title: ReactNode;
  children?: ReactNode;
  footer?: ReactNode;
  note?: ReactNode;
  onClose: () => void;
  wide?: boolean;
  dismissible?: boolean;
  /** `onClose` asks before it discards what the person has written. */
  asks?: boolean;
  className?: string;
}

/**
 * Props that aren't named here, such as footer, dismissible and asks, reach Dialog unchanged. Size
 * and class come after them and therefore win.
 */
export function SettingsDialog({ note, wide, className, ...rest }: SettingsDialogProps) {
  return (
    <Dialog
      {...rest}
      size={wide ? 'lg' : 'md'}
      className={cx('d1s', className)}
      footerStart={note && <span className="bw-hint">{note}</span>}
    />
  );
}

/**
 * Takes no footer, because the component supplies its own with both buttons.
 */
interface SettingsQuestionProps extends Pick<SettingsDialogProps, 'title' | 'children' | 'onClose'> {
  confirm: string;
  /** Called after the dialog has closed. */
  onConfirm: () => void;
}

/** A dialog that explains something and offers a single action. */
export const SettingsQuestion = ({ confirm, onConfirm, ...dialog }: SettingsQuestionProps) => (
  <SettingsDialog
    {...dialog}
    footer={
      <>
        <Button variant="ghost" onClick={dialog.onClose}>
          {translate('cancel')}
        </Button>
        <Button
          variant="primary"
          onClick={() => {
            // Closing comes first, so that onConfirm may open another dialog through the same
            // state without this call closing it again.
            dialog.onClose();
            onConfirm();
          }}
        >
          {confirm}
        </Button>
      </>
    }
  />
);
