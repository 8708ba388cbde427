import { ConfirmDialog } from 'bolm-ui/confirm-dialog';
import { Icon } from 'bolm-ui/icon';
import type { IconName } from 'bolm-ui/icon-names';
import { translate } from '@/lib/texts/translate';
import './channel-dialogs.css';

interface DangerItem {
  icon: IconName;
  title: string;
  sub?: string;
}

/** Lists what the action deletes. */
const DangerList = ({ items }: { items: readonly DangerItem[] }) => (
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

interface DangerConfirmDialogProps {
  title: string;
  lead: string;
  items: readonly DangerItem[];
  /** The person must type this name before they can confirm. */
  confirmName?: string;
  confirmLabel: string;
  error?: string | null;
  onConfirm: () => unknown;
  onCancel: () => void;
}

/** Render it only while it is open, so that its text field starts empty each time. */
export function DangerConfirmDialog(props: DangerConfirmDialogProps) {
  const { title, lead, items, confirmName, confirmLabel, error, onConfirm, onCancel } = props;
  return (
    <ConfirmDialog
      title={title}
      typeName={confirmName}
      typeLabel={confirmName && translate('danger.typeName', { name: confirmName })}
      confirm={confirmLabel}
      cancel={translate('cancel')}
      error={error}
      onConfirm={onConfirm}
      onClose={onCancel}
    >
      {lead}
      {items.length > 0 && <DangerList items={items} />}
    </ConfirmDialog>
  );
}
