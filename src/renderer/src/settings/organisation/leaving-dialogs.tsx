/*
 * Holds the dialogs for leaving and deleting an organisation, and the one for an owner who can't
 * leave yet. Leaving and deleting differ only in their request and texts: both hand the request to
 * useOrgExit, which runs the common steps after it. The third dialog sends no request and leads to
 * the members page.
 */
import { showToast } from 'bolm-ui/toast';
import { translate } from '@/lib/texts/translate';
import { dropOrgContext } from '@/store/session/orgs';
import { getApi } from '@/store/state';
import { ConfirmDialog } from '@/ui/confirm-dialog';
import { SettingsQuestion } from '@/ui/settings-controls';
import { useAttempt } from '@/ui/use-attempt';
import { openSettings } from '@/ui/window-events';

interface OrgDialogProps {
  orgId: string;
  name: string;
  onClose: () => void;
}

/** Runs the request that leaves or deletes the organisation, then switches away from its context. */
function useOrgExit({ orgId, onClose }: OrgDialogProps, toast: string) {
  const { error, attempt } = useAttempt();
  const run = (leave: () => Promise<void>) =>
    attempt(async () => {
      // Has to come first. If the request is rejected, none of the following steps run, so the
      // dialog stays open and the organisation remains the current context.
      await leave();
      showToast({ tone: 'ok', title: toast });
      onClose();
      // Not awaited, so the dialog is already closed while the context changes.
      void dropOrgContext(orgId);
    });
  return { error, run };
}

/**
 * There is no separate request for leaving: the person's own id is removed from the members. It is
 * split off here because useOrgExit takes only the shared props.
 */
export function LeaveOrgDialog({ userId, ...org }: OrgDialogProps & { userId: string }) {
  const { orgId, name, onClose } = org;
  const { error, run } = useOrgExit(org, translate('orgset.left', { name }));
  return (
    <ConfirmDialog
      mark="logout"
      title={translate('orgset.leaveTitle', { name })}
      confirm={translate('orgset.leave')}
      error={error}
      onClose={onClose}
      onConfirm={() => run(() => getApi()!.removeOrgMember(orgId, userId))}
    >
      {translate('orgset.leaveText')}
    </ConfirmDialog>
  );
}

const ALSO_DELETED = ['orgset.delItemMembers', 'orgset.delItemAgents', 'orgset.delItemPrivacy'] as const;

/**
 * Unlike leaving, this also passes the name as typeName to the confirmation.
 */
export function DeleteOrgDialog(org: OrgDialogProps) {
  const { orgId, name, onClose } = org;
  const { error, run } = useOrgExit(org, translate('orgset.deleted', { name }));
  return (
    <ConfirmDialog
      mark="trash"
      title={translate('orgset.deleteTitle', { name })}
      confirm={translate('orgset.delete')}
      typeName={name}
      error={error}
      onClose={onClose}
      onConfirm={() => run(() => getApi()!.deleteOrg(orgId))}
    >
      {translate('orgset.deleteLead')}
      <ul className="d1s-list">
        {ALSO_DELETED.map((key) => (
          <li key={key}>{translate(key)}</li>
        ))}
      </ul>
    </ConfirmDialog>
  );
}

export const SoleOwnerDialog = ({ name, onClose }: Pick<OrgDialogProps, 'name' | 'onClose'>) => (
  <SettingsQuestion
    title={translate('orgset.leaveTitle', { name })}
    onClose={onClose}
    confirm={translate('orgset.members')}
    onConfirm={() => openSettings('members')}
  >
    {translate('s1.org.leaveSole')}
  </SettingsQuestion>
);
