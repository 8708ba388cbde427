/*
 * Finds the agents of a conversation and asks for confirmation before they forget it. The dialog
 * turns one agent id, or else the whole member list, into names for its text, and confirming sends
 * the reset through the store. Both parts look agents up in `useKnownAgents`: an unknown one is
 * left out of the list, but gets a substitute name when it is addressed by id.
 */
import { Notice } from 'bolm-ui/notice';
import type { Agent } from '@/lib/records/agents';
import type { Channel } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { resetChannelContext } from '@/store/conversations/channels';
import { ConfirmDialog } from '@/ui/confirm-dialog';
import { useKnownAgents } from '@/ui/known-agents';
import { translateRich } from '@/ui/translate-rich';
import { toastFailure } from '@/ui/use-request';
import { contextPlaceText, joinAgentNames } from './usage';
import './texts';

/** Returns the agents that take part in a conversation, without those that the page doesn't know. */
export function useChannelAgents(channel: Channel): Agent[] {
  const { byId } = useKnownAgents();
  // An empty array adds nothing in `flatMap`, so people and unknown agents drop out in one pass
  // while the order of the members stays.
  return channel.members.flatMap(({ type, id }) => (type === 'agent' ? (byId.get(id) ?? []) : []));
}

interface ContextResetDialogProps {
  channel: Channel;
  threadRootId: string | null;
  /** Undefined stands for all agents of the conversation. */
  agentId?: string;
  onClose: () => void;
}

export function ContextResetDialog({ channel, threadRootId, agentId, onClose }: ContextResetDialogProps) {
  const { byId } = useKnownAgents();
  const all = useChannelAgents(channel).map((agent) => agent.name);
  const names = agentId ? [byId.get(agentId)?.name ?? translate('context.agentGone')] : all;
  const reset = async () => {
    try {
      await resetChannelContext(channel.id, threadRootId, agentId);
      // Closing comes after the awaited request, so a failure skips it and shows a toast while the
      // owner still renders the dialog.
      onClose();
    } catch (failure) {
      toastFailure('context.resetFailed', failure);
    }
  };
  return (
    <ConfirmDialog
      title={
        agentId ? translate('context.resetTitleAgent', { name: names[0] }) : translate('context.resetTitle')
      }
      mark="refresh"
      confirm={translate('context.resetConfirm')}
      onConfirm={reset}
      onClose={onClose}
    >
      <p>
        {translate(names.length > 1 ? 'context.resetLeadN' : 'context.resetLead1', {
          names: joinAgentNames(names, translate('context.and')),
          place: contextPlaceText(channel, threadRootId),
        })}
      </p>
      <Notice icon="info">{translateRich('context.resetKeeps')}</Notice>
    </ConfirmDialog>
  );
}
