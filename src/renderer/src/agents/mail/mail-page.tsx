/*
 * Shows an agent's mailboxes with their state, or an invitation to set one up. The list comes from
 * the editor hook; until it has loaded without an error, a loading view replaces the page. Nothing
 * is edited here, as clicks lead to the setup page.
 */
import { Icon } from 'bolm-ui/icon';
import type { Mailbox } from '@/lib/api/mailboxes';
import type { Agent } from '@/lib/records/agents';
import { translate } from '@/lib/texts/translate';
import { PaneAddRow, PaneGroup, PaneItemRow, PaneQuiet } from '@/ui/pane-rows';
import { useCol } from '../column/column-context';
import { AgentPaneScroll } from '../column/pane';
import { MailLoading } from './mail-loading';
import { useMailboxEditor } from './use-mailbox-editor';
import './texts';

/**
 * An error takes the place of the send mode: the row shows the stored message, or a general text
 * if that is empty. Every other state counts as working.
 */
function stateText({ state, last_error, send_mode }: Mailbox): string {
  if (state === 'error') return last_error || translate('mail.stateError');
  const mode = translate(send_mode === 'send' ? 'mail.modeSendShort' : 'mail.modeDraftShort');
  return `${translate('mail.stateOk')} · ${mode}`;
}

/** Lists the mailboxes that an agent uses. */
export function AgentMailPage({ agent }: { agent: Agent }) {
  const { go } = useCol();
  const editor = useMailboxEditor(agent.id);
  // Null opens the setup page without an existing mailbox, to add one.
  const open = (itemKey: string | null) => go('mail-setup', { itemKey });
  // With `legacy`, the row that adds another mailbox is left out, but an empty list still offers
  // the setup.
  const { mailboxes, legacy } = editor;
  // Has to stay below the hooks, which React needs to run on every render.
  if (!editor.loaded || editor.loadError) return <MailLoading editor={editor} />;
  return (
    <AgentPaneScroll>
      {mailboxes.length === 0 ? (
        <PaneQuiet action={translate('ac.mail.setup')} onAction={() => open(null)}>
          {translate('ac.mail.none', { name: agent.name })}
        </PaneQuiet>
      ) : (
        <PaneGroup>
          {mailboxes.map((mailbox) => (
            <PaneItemRow
              line
              key={mailbox.id}
              lead={<Icon name="mail" />}
              title={mailbox.address}
              sub={stateText(mailbox)}
              subTone={mailbox.state === 'error' ? 'err' : undefined}
              onClick={() => open(mailbox.id)}
            />
          ))}
          {!legacy && <PaneAddRow onClick={() => open(null)}>{translate('ac.mail.more')}</PaneAddRow>}
        </PaneGroup>
      )}
    </AgentPaneScroll>
  );
}
