/*
 * Confirms the deletion of an agent and offers switching it off instead. Deleting keeps the dialog
 * open and shows a failure inside it, whereas pausing closes it at once and reports through
 * toasts.
 */
import type { Agent } from '@/lib/records/agents';
import { translate } from '@/lib/texts/translate';
import { mailboxFields } from '@/rules/mailboxes';
import { removeAgent, toggleAgentActive } from '@/store/agents/agents';
import { AgentAvatar } from './agent-avatar';
import { ConfirmDialog } from './confirm-dialog';
import { useToast } from './toast-provider';
import { useAttempt } from './use-attempt';
import { toastFailure } from './use-request';

interface DeleteAgentDialogProps {
  agent: Agent;
  onClose: () => void;
  onDeleted?: () => void;
}

export function DeleteAgentDialog({ agent, onClose, onDeleted }: DeleteAgentDialogProps) {
  const { error, attempt } = useAttempt();
  const toast = useToast();
  const { id, name } = agent;
  // Empty for an agent without mailboxes. Otherwise the warning lists the addresses, and the
  // agent's name is passed on as the text to type.
  const address = mailboxFields(agent)
    .mailboxes.map((mailbox) => mailbox.address)
    .join(', ');

  const remove = async () => {
    await removeAgent(id);
    // Not reached if the removal fails. `onClose` isn't called here, so closing after a deletion
    // is up to the caller.
    onDeleted?.();
  };
  const pause = async () => {
    onClose();
    try {
      await toggleAgentActive(id, false);
      // The callback given to the toast switches the agent on again.
      toast.show(translate('agents.nowOff', { name }), () => toggleAgentActive(id, true));
    } catch (failure) {
      toastFailure('agents.toggleFailed', failure);
    }
  };

  return (
    <ConfirmDialog
      art={<AgentAvatar agentId={id} size={40} state="error" still />}
      title={translate('agentDel.title', { name })}
      confirm={translate('agentDel.confirm')}
      typeName={address ? name : undefined}
      alt={agent.is_active ? translate('ac.pauseInstead') : undefined}
      onAlt={() => void pause()}
      error={error}
      onConfirm={() => attempt(remove)}
      onClose={onClose}
    >
      {address ? translate('ac.deleteTextMail', { name, address }) : translate('ac.deleteText', { name })}
    </ConfirmDialog>
  );
}
