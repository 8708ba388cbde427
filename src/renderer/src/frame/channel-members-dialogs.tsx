import { showToast } from 'bolm-ui/toast';
import { useState } from 'react';
import type { Agent } from '@/lib/records/agents';
import type { Channel } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { removeChannel } from '@/store/channel-settings';
import { removeAgentFromChannel } from '@/store/channels';
import { ConfirmDialog } from '@/ui/confirm-dialog';
import { errorText } from '@/ui/errors';
import { DangerConfirmDialog } from './danger-confirm-dialog';

interface RemoveDialogProps {
  agent: Agent;
  channel: Channel;
  onClose: () => void;
}

export function RemoveAgentDialog({ agent: { id, name }, channel, onClose }: RemoveDialogProps) {
  const [busy, setBusy] = useState(false);
  const words = { name, channel: channel.name };
  const remove = async () => {
    setBusy(true);
    try {
      await removeAgentFromChannel(channel.id, id);
      showToast({ tone: 'ok', title: translate('members.removedToast', words) });
      onClose();
    } catch (failure) {
      showToast({ tone: 'error', title: translate('members.removeFailed'), description: errorText(failure) });
      setBusy(false);
    }
  };
  return (
    <ConfirmDialog
      mark="userMinus"
      title={translate('members.removeTitle', words)}
      confirm={translate('members.removeConfirm')}
      busy={busy}
      onClose={onClose}
      onConfirm={() => void remove()}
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
  const [busy, setBusy] = useState(false);
  const [error, setError] = useState<string | null>(null);
  const remove = async () => {
    setBusy(true);
    setError(null);
    try {
      await removeChannel(id);
      showToast({ tone: 'ok', title: translate('chanDel.done', { name }) });
    } catch (failure) {
      setError(errorText(failure));
      setBusy(false);
    }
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
      busy={busy}
      error={error}
      onConfirm={() => void remove()}
      onCancel={onClose}
    />
  );
}
