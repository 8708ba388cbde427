import { translate } from '@/lib/texts/translate';
import { ConfirmDialog } from './confirm-dialog';

interface DeactivateAgentDialogProps {
  name: string;
  onClose: () => void;
  onConfirm: () => void;
}

/** Asked before an agent at work is switched off. */
export const DeactivateAgentDialog = ({ name, onClose, onConfirm }: DeactivateAgentDialogProps) => (
  <ConfirmDialog
    mark="pause"
    title={translate('agents.deactivateTitle', { name })}
    confirm={translate('agents.deactivate')}
    onClose={onClose}
    onConfirm={() => {
      onClose();
      onConfirm();
    }}
  >
    {translate('agents.deactivateBusy', { name })}
  </ConfirmDialog>
);
