/*
 * Asks for confirmation before an agent is removed from a channel or a whole channel is deleted.
 * Both dialogs wait for the store's action and show a toast only if it succeeds. They differ in
 * how they close and in where a failure goes.
 */
import { showToast } from 'bolm-ui/toast';
import type { Agent } from '@/lib/records/agents';
import type { Channel } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { removeChannel } from '@/store/conversations/channel-settings';
import { removeAgentFromChannel } from '@/store/conversations/channels';
import { ConfirmDialog } from '@/ui/confirm-dialog';
import { useAttempt } from '@/ui/use-attempt';
import { useRequest } from '@/ui/use-request';
import { DangerConfirmDialog } from './danger-confirm-dialog';

interface RemoveDialogProps {
  agent: Agent;
  channel: Channel;
  onClose: () => void;
}

export function RemoveAgentDialog({ agent: { id, name }, channel, onClose }: RemoveDialogProps) {
  const { run } = useRequest('members.removeFailed');
  const words = { name, channel: channel.name };
  const remove = async () => {
    // If this rejects, the toast and `onClose` are skipped, so the dialog isn't closed as if the
    // removal had worked.
    await removeAgentFromChannel(channel.id, id);
    showToast({ tone: 'ok', title: translate('members.removedToast', words) });
    onClose();
  };
  return (
    <ConfirmDialog
      mark="userMinus"
      title={translate('members.removeTitle', words)}
      confirm={translate('members.removeConfirm')}
      onClose={onClose}
      onConfirm={() => run('remove', remove)}
    >
      {translate('members.removeLead', words)}
    </ConfirmDialog>
  );
}

export function DeleteChannelDialog({
  channel: { id, name },
  onClose,
}: {
  channel: Channel;
  onClose: () => void;
}) {
  // `error` is passed to the dialog, so a failed deletion is explained right where it was
  // confirmed.
  const { error, attempt } = useAttempt();
  // Doesn't call `onClose`: the dialog is rendered inside the members panel, which disappears with
  // everything in it once the store no longer has the channel.
  const remove = async () => {
    await removeChannel(id);
    showToast({ tone: 'ok', title: translate('chanDel.done', { name }) });
  };
  return (
    <DangerConfirmDialog
      title={translate('chanDel.title', { name })}
      lead={translate('chanDel.lead')}
      items={[
        { icon: 'send', title: translate('chanDel.itemMessages') },
        { icon: 'thread', title: translate('chanDel.itemThreads') },
        { icon: 'users', title: translate('chanDel.itemAgents') },
      ]}
      confirmName={name}
      confirmLabel={translate('chanDel.confirm')}
      error={error}
      onConfirm={() => attempt(remove)}
      onCancel={onClose}
    />
  );
}
