/*
 * Lets someone collect email addresses, choose a role and send the invitations together.
 * AddressBox reports text and key presses, while this dialog owns the list, the typed text and the
 * error. Text enters the list only through take, which accepts all of its addresses or none. Every
 * change is also saved as a draft, which fills the dialog again when it is next mounted, unless
 * closing it has cleared the draft. After a partly failed sending, the dialog stays open with just
 * the failed addresses.
 */
import { Button } from 'bolm-ui/button';
import { Field } from 'bolm-ui/field';
import { showToast } from 'bolm-ui/toast';
import { useEffect, useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { roleLabel } from '@/ui/org-role';
import { SegmentedControl } from '@/ui/segmented-control';
import { SettingsDialog } from '@/ui/settings-controls';
import { useDialogError } from '@/ui/use-dialog-error';
import { useDiscardQuestion } from '@/ui/use-discard-question';
import { AddressBox } from './address-box';
import { addressesToSend, SEPARATOR, takeAddresses } from './invite-addresses';
import { loadInviteDraft, saveInviteDraft } from './invite-draft';
import { failureText, sendInvitations } from './send-invitations';

interface InviteMembersDialogProps {
  orgId: string;
  orgName: string | undefined;
  canInviteAdmins: boolean;
  onClose: () => void;
  onSent: () => void;
}

const ROLES = ['member', 'admin'] as const;

export function InviteMembersDialog(props: InviteMembersDialogProps) {
  const { orgId, orgName, canInviteAdmins, onClose, onSent } = props;
  // Read once, on the first render. The effect below then saves the current values to the same
  // place.
  const [draft] = useState(() => loadInviteDraft(orgId));
  const [emails, setEmails] = useState(draft?.emails ?? []);
  /** Addresses whose invitation failed. Discarding them needs no question, because the person has seen the error. */
  const [refused, setRefused] = useState<string[]>([]);
  const [typed, setTyped] = useState(draft?.typed ?? '');
  // A saved admin role counts only if this person may invite admins now. Otherwise the role falls
  // back to member.
  const [role, setRole] = useState<(typeof ROLES)[number]>((canInviteAdmins && draft?.role) || 'member');
  const [sending, setSending] = useState(false);
  const title = translate('s1.invite.title', { org: orgName || '…' });
  const [error, setError] = useDialogError(title);
  const { leave, question } = useDiscardQuestion(
    emails.some((each) => !refused.includes(each)) || typed.trim() !== '',
    sending,
    true,
  );
  // Includes a typed address as soon as it is valid, so the button can be used without pressing
  // Enter first.
  const count = addressesToSend(emails, typed).length;

  useEffect(() => saveInviteDraft(orgId, { role, emails, typed }), [orgId, role, emails, typed]);
  // When the dialog closes, the invitation was sent or discarded. The draft stays only if the whole page ends first.
  useEffect(() => () => saveInviteDraft(orgId, { role: 'member', emails: [], typed: '' }), [orgId]);

  // The return value tells the address field whether to empty its input. On an invalid address the
  // list stays as it is and the text remains there to be corrected.
  const take = (text: string): boolean => {
    const { list, invalid } = takeAddresses(emails, text);
    setError(invalid === undefined ? '' : translate('s1.invite.invalid', { email: invalid }));
    if (invalid === undefined) setEmails(list);
    return invalid === undefined;
  };

  const send = async () => {
    // Enter in the field and the button both lead here, so a second call during sending has to be
    // stopped. Empty text passes take, because it contains no invalid address.
    if (sending || !take(typed)) return;
    const list = addressesToSend(emails, typed);
    setTyped('');
    if (list.length === 0) return;
    setSending(true);
    const result = await sendInvitations(orgId, list, role);
    const { sent, failed } = result;
    setSending(false);
    // Also needed when only some invitations succeeded, because those exist already.
    if (sent.length > 0) onSent();
    if (failed.length > 0) {
      // Addresses that were sent leave the list, so another try doesn't invite them twice.
      const left = failed.map(({ email }) => email);
      setEmails(left);
      setRefused(left);
      setError(failureText(result));
      return;
    }
    showToast({
      tone: 'ok',
      title:
        sent.length === 1
          ? translate('orgset.invited', { email: sent[0] })
          : translate('s1.invite.sent', { n: sent.length }),
    });
    onClose();
  };

  return (
    <SettingsDialog
      title={title}
      asks
      onClose={() => sending || leave(onClose)}
      footer={
        <>
          <Button variant="ghost" disabled={sending} onClick={onClose}>
            {translate('cancel')}
          </Button>
          <Button variant="primary" disabled={count === 0} loading={sending} onClick={() => void send()}>
            {count > 1 ? translate('s1.invite.sendN', { n: count }) : translate('s1.invite.sendOne')}
          </Button>
        </>
      }
    >
      <Field label={translate('s1.invite.emails')} hint={translate('s1.invite.hint')} error={error}>
        {(control) => (
          <AddressBox
            control={control}
            emails={emails}
            typed={typed}
            disabled={sending}
            onTyped={(text) => {
              setTyped(text);
              // After a separator, the error about the address in front of it must stay.
              if (!SEPARATOR.test(text.slice(-1))) setError('');
            }}
            take={take}
            onRemove={(email) => setEmails((list) => list.filter((each) => each !== email))}
            onSend={() => void send()}
          />
        )}
      </Field>
      <div className="bw-field invite-role">
        <span className="bw-label">{translate('s1.invite.role')}</span>
        {canInviteAdmins ? (
          <SegmentedControl
            label={translate('s1.invite.role')}
            options={ROLES.map((value) => ({ value, label: roleLabel(value) }))}
            value={role}
            onChange={setRole}
            disabled={sending}
          />
        ) : (
          <span>
            {roleLabel('member')} · {translate('s1.invite.adminOwnerOnly')}
          </span>
        )}
      </div>
      {question}
    </SettingsDialog>
  );
}
