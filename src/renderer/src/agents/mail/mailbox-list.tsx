/*
 * Lists an agent's mailboxes as rows with provider, send mode and state, and adds a last row for a
 * new mailbox. The rows change nothing themselves: they pass the choice up through onPick and
 * onRemove, and the form asks its questions before the editor acts. Which row is current follows
 * from the editor's selection, and without a selected mailbox it is the last row.
 */
import { StatusChip } from 'bolm-ui/badge';
import { Button } from 'bolm-ui/button';
import { Icon } from 'bolm-ui/icon';
import { IconButton } from 'bolm-ui/icon-button';
import { Menu, MenuItem } from 'bolm-ui/menu';
import type { Mailbox } from '@/lib/api/mailboxes';
import { translate } from '@/lib/texts/translate';
import { ErrorBanner } from '@/ui/error-banner';
import { PaneGroup, PaneItemRow } from '@/ui/pane-rows';
import { draftAddress } from './draft';
import { ProviderMark } from './provider-mark';
import type { MailboxEditor } from './use-mailbox-editor';

/**
 * The labels are text keys, translated at render time. The constant assertion keeps them as
 * literals instead of widening them to string.
 */
const MAILBOX_STATE_PILLS = {
  ok: { tone: 'ok', label: 'mail.pill.ok' },
  error: { tone: 'error', label: 'mail.pill.error' },
} as const;

interface MailboxRowProps {
  mailbox: Mailbox;
  /**
   * The current row has no edit button, since its settings are already in the form. It shows a
   * note instead if the mailbox isn't failing.
   */
  current: boolean;
  busy: boolean;
  onPick: () => void;
  /**
   * Only starts the removal. The form opens a confirmation first.
   */
  onRemove: () => void;
}

function MailboxRow({ mailbox, current, busy, onPick, onRemove }: MailboxRowProps) {
  // The provider can be missing. The row then gets the default mark, and the filter below drops
  // the empty name, so that the line holds only the send mode, without a leading separator.
  const { address, provider, send_mode, last_error } = mailbox;
  // Only the state 'error' counts as failing; every other value gets the ok pill. The message of
  // last_error is also tied to this, so an old text isn't shown for a working mailbox.
  const failing = mailbox.state === 'error';
  const pill = MAILBOX_STATE_PILLS[failing ? 'error' : 'ok'];
  const mode = translate(send_mode === 'send' ? 'mail.modeSend' : 'mail.modeDraft');
  return (
    <>
      <PaneItemRow
        line
        current={current}
        lead={<ProviderMark id={provider?.id} />}
        title={address}
        sub={
          <>
            {[provider?.name, mode].filter(Boolean).join(' · ')}
            <span className="mail-state">
              <StatusChip tone={pill.tone}>{translate(pill.label)}</StatusChip>
              {!current && (
                <Button variant="ghost" size="sm" disabled={busy} onClick={onPick}>
                  {translate('mail.edit')}
                </Button>
              )}
            </span>
          </>
        }
        end={
          <Menu
            align="end"
            trigger={
              <IconButton
                icon="more"
                size="sm"
                disabled={busy}
                label={translate('mail.rowMenu', { address })}
              />
            }
          >
            <MenuItem icon="trash" tone="danger" onSelect={onRemove}>
              {translate('mail.remove')}
            </MenuItem>
          </Menu>
        }
      />
      {failing && last_error && (
        <ErrorBanner remote className="mail-refusal">
          {last_error}
        </ErrorBanner>
      )}
      {!failing && current && <p className="mail-note">{translate('mail.stateOkHint')}</p>}
    </>
  );
}

interface MailboxListProps {
  editor: MailboxEditor;
  /** Whether a save is running. Until it ends, no other mailbox can be opened, and none removed. */
  busy: boolean;
  /** Opens a mailbox; null starts a new one. */
  onPick: (id: string | null) => void;
  onRemove: (mailbox: Mailbox) => void;
}

export function MailboxList({ editor, busy, onPick, onRemove }: MailboxListProps) {
  // The editor finds the selected mailbox in this same array, so comparing the objects is enough
  // to mark the current row. A legacy list gets no row for a new mailbox. While a new one is being
  // edited, its row shows the address typed so far, or a general title as long as there is none.
  const { mailboxes, mailbox: selected, legacy, draft } = editor;
  return (
    <PaneGroup label={translate('mail.listLabel')}>
      {mailboxes.map((mailbox) => (
        <MailboxRow
          key={mailbox.id}
          mailbox={mailbox}
          current={mailbox === selected}
          busy={busy}
          onPick={() => onPick(mailbox.id)}
          onRemove={() => onRemove(mailbox)}
        />
      ))}
      {!legacy && (
        <PaneItemRow
          line
          current={!selected}
          lead={
            <span className="mail-mark">
              <Icon name="plus" />
            </span>
          }
          title={selected ? translate('mail.add') : draftAddress(draft) || translate('mail.newMailbox')}
          sub={selected ? undefined : translate('mail.newMailboxHint')}
          end={
            selected && (
              <Button variant="ghost" size="sm" disabled={busy} onClick={() => onPick(null)}>
                {translate('ac.add')}
              </Button>
            )
          }
        />
      )}
    </PaneGroup>
  );
}
