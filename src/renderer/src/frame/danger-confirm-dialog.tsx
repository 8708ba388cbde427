import { Button } from 'bolm-ui/button';
import { Dialog } from 'bolm-ui/dialog';
import { Icon } from 'bolm-ui/icon';
import { TextField } from 'bolm-ui/text-field';
import { useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { ErrorBanner } from '@/ui/error-banner';
import './channel-dialogs.css';

interface DangerItem {
  icon: string;
  title: string;
  sub?: string;
}

/** What an action takes with it. */
export const DangerList = ({ items }: { items: readonly DangerItem[] }) => (
  <ul className="danger-list">
    {items.map(({ icon, title, sub }) => (
      <li key={title}>
        <span className="bw-lr-tile">
          <Icon name={icon} size={16} />
        </span>
        <span>
          {title}
          {sub && <small>{sub}</small>}
        </span>
      </li>
    ))}
  </ul>
);

export interface DangerConfirmDialogProps {
  title: string;
  lead: string;
  items: readonly DangerItem[];
  /** The person types this name before the action is offered. */
  confirmName?: string;
  confirmLabel: string;
  busy: boolean;
  error?: string | null;
  onConfirm: () => void;
  onCancel: () => void;
}

const plain = (text: string) => text.trim().toLowerCase();

/** Rendered while it is open, so every opening starts with an empty field. */
export function DangerConfirmDialog(props: DangerConfirmDialogProps) {
  const { title, lead, items, confirmName, confirmLabel, busy, error, onConfirm, onCancel } = props;
  const [typed, setTyped] = useState('');
  const allowed = confirmName === undefined || plain(typed) === plain(confirmName);
  return (
    <Dialog
      title={title}
      description={lead}
      onClose={() => busy || onCancel()}
      footer={
        <>
          <Button variant="ghost" disabled={busy} onClick={onCancel}>
            {translate('cancel')}
          </Button>
          <Button variant="danger" disabled={!allowed} loading={busy} onClick={onConfirm}>
            {confirmLabel}
          </Button>
        </>
      }
    >
      <div className="channel-form">
        {items.length > 0 && <DangerList items={items} />}
        {confirmName !== undefined && (
          <TextField
            label={translate('danger.typeName', { name: confirmName })}
            placeholder={confirmName}
            value={typed}
            autoComplete="off"
            spellCheck={false}
            data-autofocus
            onChange={(event) => setTyped(event.target.value)}
            onKeyDown={(event) => {
              if (event.key === 'Enter' && !event.nativeEvent.isComposing && allowed && !busy) onConfirm();
            }}
          />
        )}
        <ErrorBanner>{error}</ErrorBanner>
      </div>
    </Dialog>
  );
}
