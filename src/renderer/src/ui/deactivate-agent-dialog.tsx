/*
 * Asks for confirmation before a busy agent is switched off, and leaves the switching to the
 * caller.
 */
import { translate } from '@/lib/texts/translate';
import { ConfirmDialog } from './confirm-dialog';

interface DeactivateAgentDialogProps {
  name: string;
  onClose: () => void;
  onConfirm: () => void;
}

/** Shown before an agent that is working is switched off. */
export const DeactivateAgentDialog = ({ name, onClose, onConfirm }: DeactivateAgentDialogProps) => (
  <ConfirmDialog
    mark="pause"
    title={translate('agents.deactivateTitle', { name })}
    confirm={translate('agents.deactivate')}
    onClose={onClose}
    onConfirm={() => {
      // Closes first, so the dialog is already dismissed when the caller's action starts, and that
      // action can't report errors in it.
      onClose();
      onConfirm();
    }}
  >
    {translate('agents.deactivateBusy', { name })}
  </ConfirmDialog>
);
