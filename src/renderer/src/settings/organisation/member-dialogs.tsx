/*
 * Two dialogs that ask before a membership changes. The removal dialog calls the API itself
 * through useAttempt and shows the error that this hook gives back. The ownership dialog sends
 * nothing: it passes the answer on through onConfirm, and its caller makes the request.
 */
import { showToast } from 'bolm-ui/toast';
import type { OrgMember } from '@/lib/records/people';
import { translate } from '@/lib/texts/translate';
import { getApi } from '@/store/state';
import { ConfirmDialog } from '@/ui/confirm-dialog';
import { SettingsQuestion } from '@/ui/settings-controls';
import { useAttempt } from '@/ui/use-attempt';
import { memberName } from './members';

interface RemoveMemberDialogProps {
  orgId: string;
  member: OrgMember;
  onClose: () => void;
  onDone: () => void;
}

export function RemoveMemberDialog({ orgId, member, onClose, onDone }: RemoveMemberDialogProps) {
  const { error, attempt } = useAttempt();
  const name = memberName(member);
  const remove = () =>
    attempt(async () => {
      await getApi()!.removeOrgMember(orgId, member.user_id);
      // These steps run only once the request has resolved. If it rejects, they are skipped, so
      // onClose isn't called and the dialog stays open with its error. onDone comes last and lets
      // the parent reload its list.
      showToast({ tone: 'ok', title: translate('orgset.removed', { name }) });
      onClose();
      onDone();
    });
  return (
    <ConfirmDialog
      mark="userMinus"
      title={translate('orgset.removeTitle', { name })}
      confirm={translate('confirm.remove')}
      error={error}
      onClose={onClose}
      onConfirm={remove}
    >
      {translate('orgset.removeText')}
    </ConfirmDialog>
  );
}

interface MakeOwnerDialogProps {
  member: OrgMember;
  onClose: () => void;
  onConfirm: () => void;
}

export const MakeOwnerDialog = ({ member, onClose, onConfirm }: MakeOwnerDialogProps) => (
  <SettingsQuestion
    title={translate('orgset.ownerTitle', { name: memberName(member) })}
    onClose={onClose}
    confirm={translate('orgset.makeOwner')}
    onConfirm={onConfirm}
  >
    {translate('orgset.ownerText')}
  </SettingsQuestion>
);
