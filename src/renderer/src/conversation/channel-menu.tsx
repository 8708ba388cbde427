/*
 * Offers a conversation's actions behind one button: showing its members, editing it, starting
 * over and compacting its context. Editing and starting over go through a dialog, which is
 * rendered beside the menu instead of inside it and so doesn't depend on the menu staying open.
 * Compacting starts directly.
 */
import { IconButton } from 'bolm-ui/icon-button';
import { Menu, MenuItem, MenuSeparator } from 'bolm-ui/menu';
import { useState } from 'react';
import { compactContext, useCompactions } from '@/context-usage/compactions';
import { ContextResetDialog, useChannelAgents } from '@/context-usage/context-actions';
import type { Channel } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { openMembersPanel } from '@/store/panels';
import { ChannelEditDialog } from '@/ui/channel-edit-dialog';

export function ChannelMenu({ channel }: { channel: Channel }) {
  // One value for both dialogs, so that they can't be open at the same time.
  const [dialog, setDialog] = useState<'edit' | 'reset' | null>(null);
  // Starting over and compacting are disabled without an agent in the channel.
  const noAgents = useChannelAgents(channel).length === 0;
  // The hook returns a function, which is called at once. Its channel and `null` match the
  // arguments of `compactContext` below, so the item is disabled while that compaction runs.
  const compacting = useCompactions(channel.id, null)();
  // Other kinds, such as direct messages, get a different button label and no edit item.
  const named = channel.kind === 'channel';
  const close = () => setDialog(null);
  return (
    <>
      <Menu
        align="end"
        trigger={
          <IconButton
            icon="more"
            label={translate(named ? 'context.moreChannel' : 'context.moreDm', { name: channel.name })}
            tipSide="bottom"
          />
        }
      >
        <MenuItem icon="users" onSelect={() => openMembersPanel(channel.id)}>
          {translate('context.showInfo')}
        </MenuItem>
        {named && (
          <MenuItem icon="edit" onSelect={() => setDialog('edit')}>
            {translate('chanEdit.button')}
          </MenuItem>
        )}
        <MenuSeparator />
        <MenuItem icon="refresh" disabled={noAgents} onSelect={() => setDialog('reset')}>
          {translate('context.startOverMenu')}
        </MenuItem>
        <MenuItem
          icon="minimize"
          disabled={noAgents || compacting}
          onSelect={() => void compactContext(channel.id, null)}
        >
          {translate(compacting ? 'context.compacting' : 'context.compactMenu')}
        </MenuItem>
      </Menu>
      {dialog === 'edit' && <ChannelEditDialog channel={channel} onClose={close} />}
      {dialog === 'reset' && <ContextResetDialog channel={channel} threadRootId={null} onClose={close} />}
    </>
  );
}
