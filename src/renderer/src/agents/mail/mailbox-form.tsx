/*
 * Renders the setup form for an agent's mailboxes: the list, the address field, the provider hints
 * and, once an address is entered, the password, servers, connection test and send mode. The
 * fields write through editor.set and read their values back from editor.draft, so the form keeps
 * no copy of the input. Its own state covers only the two questions and the last failed removal.
 * Picking another mailbox goes through pick, which puts SwitchQuestion in front of open if there
 * are unsaved edits. RemoveQuestion deletes through the editor and hands a failure back to the
 * form's banner.
 */
import { StatusChip } from 'bolm-ui/badge';
import { Button } from 'bolm-ui/button';
import { ChoiceRow } from 'bolm-ui/choice-row';
import { TextField } from 'bolm-ui/text-field';
import { useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import type { Mailbox } from '@/lib/api/mailboxes';
import { translate } from '@/lib/texts/translate';
import { isFieldInUse } from '@/lib/writing';
import { ConfirmDialog } from '@/ui/confirm-dialog';
import { ErrorBanner } from '@/ui/error-banner';
import { needsPassword } from './draft';
import { MailboxList } from './mailbox-list';
import { ProviderGuide, ProviderStrip } from './provider-info';
import { ServerFields } from './server-fields';
import { MailboxTestResult } from './test-result';
import type { MailboxEditor } from './use-mailbox-editor';
import './mail.css';
import './texts';

interface FormProps {
  editor: MailboxEditor;
  agentName: string;
}

function PasswordField({ editor }: { editor: MailboxEditor }) {
  const { draft, mailbox, preset, set } = editor;
  // If no new password is needed, the dots are only a placeholder, and draft.password stays as it
  // is until the person types. The preset can still be null here; the label then falls back to the
  // plain password text.
  const needed = needsPassword(draft, mailbox);
  return (
    <TextField
      type="password"
      autoComplete="new-password"
      label={translate(preset?.app_password ? 'mail.appPassword' : 'mail.password')}
      placeholder={needed ? undefined : '••••••••'}
      hint={translate(needed ? 'mail.passwordHint' : 'mail.passwordKept')}
      value={draft.password}
      onChange={(event) => set({ password: event.target.value })}
    />
  );
}

function SendMode({ editor: { draft, set } }: { editor: MailboxEditor }) {
  // Used twice, because the visible span isn't linked to the radiogroup, which needs a name of its
  // own.
  const label = translate('mail.sendMode');
  return (
    <div className="bw-field">
      <span className="bw-label">{label}</span>
      <div className="mail-modes" role="radiogroup" aria-label={label}>
        <ChoiceRow
          sm
          title={
            <>
              {translate('mail.modeDraft')} <StatusChip>{translate('mail.recommended')}</StatusChip>
            </>
          }
          sub={translate('mail.modeDraftDesc')}
          on={draft.send_mode === 'draft'}
          onClick={() => set({ send_mode: 'draft' })}
        />
        <ChoiceRow
          sm
          title={translate('mail.modeSend')}
          sub={translate('mail.modeSendDesc')}
          on={draft.send_mode === 'send'}
          onClick={() => set({ send_mode: 'send' })}
        />
      </div>
    </div>
  );
}

/** The settings that are shown once an address is entered. */
function MailboxSettings({ editor, agentName }: FormProps) {
  // editor.set clears test and testError, so a result disappears as soon as the person edits a
  // field. runTest turns a failed request into testError, which is why its promise can be dropped
  // below.
  const { valid, test, testing, testError, runTest } = editor;
  return (
    <>
      <PasswordField editor={editor} />
      <ServerFields editor={editor} agentName={agentName} />
      <Button icon="bolt" loading={testing} disabled={!valid} onClick={() => void runTest()}>
        {translate(testing ? 'mail.testing' : 'mail.test')}
      </Button>
      <ErrorBanner>{testError}</ErrorBanner>
      {test && <MailboxTestResult test={test} />}
      <SendMode editor={editor} />
    </>
  );
}

interface RemoveQuestionProps extends FormProps {
  mailbox: Mailbox;
  onClose: () => void;
  onFailed: (failure: unknown) => void;
}

function RemoveQuestion({ editor, agentName: name, mailbox, onClose, onFailed }: RemoveQuestionProps) {
  const { address } = mailbox;
  const remove = async () => {
    // The catch lets onClose run after a failure too. The dialog then goes away, and the message
    // appears in the form's banner.
    await editor.remove(mailbox.id).catch(onFailed);
    onClose();
  };
  // The list still contains the mailbox that is about to go: with 2 mailboxes the text for many is
  // shown, with 1 the text for the last one.
  return (
    <ConfirmDialog
      title={translate('mail.removeTitle', { address })}
      confirm={translate('mail.remove')}
      onClose={onClose}
      onConfirm={remove}
    >
      {translate(editor.mailboxes.length > 1 ? 'mail.removeTextMany' : 'mail.removeText', { name, address })}
    </ConfirmDialog>
  );
}

function SwitchQuestion({ onClose, onSwitch }: { onClose: () => void; onSwitch: () => void }) {
  return (
    <ConfirmDialog
      mark="edit"
      title={translate('ac.discardTitle')}
      confirm={translate('edit.discard')}
      cancel={translate('edit.keep')}
      onClose={onClose}
      onConfirm={onSwitch}
    >
      {translate('mail.switchText')}
    </ConfirmDialog>
  );
}

/** Shows an agent's mailboxes and the form for the selected one. */
export function MailboxForm({ editor, agentName, busy }: FormProps & { busy: boolean }) {
  const { mailboxes, draft, set, preset, dirty, filled, selectedId, select } = editor;
  // The id is wrapped in an object because a null id is a real choice, namely a new mailbox. A
  // bare null means that no question is open.
  const [wanted, setWanted] = useState<{ id: string | null } | null>(null);
  // Holds the mailbox itself and not the selection, because a row that isn't selected can be
  // removed too. The draft of the selected mailbox then stays untouched.
  const [removed, setRemoved] = useState<Mailbox | null>(null);
  const [failure, setFailure] = useState<unknown>(null);
  const address = useRef<HTMLInputElement>(null);
  const open = (id: string | null) => {
    // Rendered now, because the question about unsaved edits keeps the focus while it is open.
    flushSync(() => {
      setWanted(null);
      select(id);
    });
    // A new mailbox begins with its address. The focus can move there only after the question has
    // been removed, so this has to follow flushSync.
    if (id === null) address.current?.focus();
  };
  // Picking the selected mailbox again does nothing; otherwise select would reset its draft. With
  // unsaved edits the choice is only noted in wanted, and open runs once the person agrees to
  // discard them.
  const pick = (id: string | null) => {
    if (id === selectedId) return;
    if (dirty) setWanted({ id });
    else open(id);
  };
  return (
    <div className="mail-form">
      {mailboxes.length > 0 && (
        <MailboxList
          editor={editor}
          busy={busy}
          onPick={pick}
          onRemove={(mailbox) => {
            // The message of an earlier failed removal would otherwise stay visible behind the new
            // question.
            setFailure(null);
            setRemoved(mailbox);
          }}
        />
      )}
      <ErrorBanner>{failure}</ErrorBanner>
      <TextField
        ref={address}
        type="email"
        label={translate('mail.address')}
        placeholder={translate('mail.addressPlaceholder')}
        hint={draft.address ? undefined : translate('mail.addressHint')}
        autoComplete="off"
        spellCheck={false}
        autoFocus={!isFieldInUse()}
        value={draft.address}
        onChange={(event) => set({ address: event.target.value })}
      />
      <ProviderStrip editor={editor} />
      {preset && <ProviderGuide preset={preset} />}
      {filled && <MailboxSettings editor={editor} agentName={agentName} />}
      {wanted && <SwitchQuestion onClose={() => setWanted(null)} onSwitch={() => open(wanted.id)} />}
      {removed && (
        <RemoveQuestion
          editor={editor}
          agentName={agentName}
          mailbox={removed}
          onClose={() => setRemoved(null)}
          onFailed={setFailure}
        />
      )}
    </div>
  );
}
