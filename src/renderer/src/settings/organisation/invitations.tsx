/*
 * Loads an organisation's open invitations and shows them with actions for sending again and
 * withdrawing. The section keeps no copy of the list: both actions go through run, which marks the
 * invitation as busy, does the work and then has the owner of the list reload it through onChange.
 * Sending again is a withdrawal followed by a new invitation, so the row gets replaced by one with
 * another id.
 */
import { serviceNow } from '@shared/service-clock';
import { Button } from 'bolm-ui/button';
import { MenuItem } from 'bolm-ui/menu';
import { showToast } from 'bolm-ui/toast';
import { useState } from 'react';
import { throwUnlessDone, toApiError } from '@/lib/api/api-error';
import type { OrgInvitation } from '@/lib/records/people';
import { translate } from '@/lib/texts/translate';
import { getApi } from '@/store/state';
import { formatDayLongMonth } from '@/ui/dates';
import { errorText } from '@/ui/errors';
import { roleLabel } from '@/ui/org-role';
import { SectionError } from '@/ui/section-states';
import {
  SettingsCard,
  SettingsEmpty,
  SettingsGroupHead,
  SettingsLine,
  SettingsRowMenu,
} from '@/ui/settings-rows';
import { SectionSkeleton } from '@/ui/skeletons';
import { useLatestLoad } from '@/ui/use-latest-load';
import { toastFailure } from '@/ui/use-request';
import { isExpired, isOpenInvitation } from './members';

/** Loads the open invitations. The result is null for people who may not see them. */
export const useInvitations = (orgId: string, canAdmin: boolean) =>
  useLatestLoad(canAdmin && orgId, async () =>
    canAdmin ? (await getApi()!.listOrgInvitations(orgId)).filter(isOpenInvitation) : null,
  );

function invitationText(invitation: OrgInvitation): string {
  const role = roleLabel(invitation.role);
  // An invitation without an expiry date shows only its role, since both texts below need a date.
  if (!invitation.expires_at) return role;
  const key = isExpired(invitation, serviceNow()) ? 's1.members.inviteExpired' : 's1.members.inviteSub';
  return translate(key, { role, date: formatDayLongMonth(invitation.expires_at) });
}

/** How long the toast about a failed invitation stays. Long, because the address is shown nowhere else. */
const RESEND_MS = 60_000;

interface InvitationsSectionProps {
  orgId: string;
  /**
   * Null means still loading and shows the skeleton. An empty list shows the text for no
   * invitations.
   */
  invitations: readonly OrgInvitation[] | null;
  /**
   * Takes precedence over the list, so old rows are hidden after a failed load.
   */
  failure?: unknown;
  canInviteAdmins: boolean;
  /**
   * Reloads the list. It is awaited, so the buttons stay locked until the reload has ended.
   */
  onChange: () => Promise<void>;
}

export function InvitationsSection(props: InvitationsSectionProps) {
  const { orgId, invitations, failure, canInviteAdmins, onChange } = props;
  // One id for the whole list: its row shows the spinner, while the actions of all rows are
  // disabled.
  const [busyId, setBusyId] = useState<string | null>(null);

  // The work has to handle its own errors. A rejection would skip both the reload and the release
  // of the buttons.
  const run = async (id: string, work: () => Promise<void>) => {
    setBusyId(id);
    await work();
    await onChange();
    // The button in the error toast isn't locked, so a second run can start during the first. If
    // run a ends after run b has started, the value is already b and must stay until b is done.
    setBusyId((now) => (now === id ? null : now));
  };
  const resend = (invitation: OrgInvitation): Promise<void> => {
    const { id, email, role } = invitation;
    return run(id, async () => {
      const api = getApi()!;
      // Recognises the replacement by its different id. The old invitation has the same address
      // and could still be open if withdrawing it failed, so the address alone would prove
      // nothing.
      const isNew = (other: OrgInvitation) =>
        other.email === email && other.id !== id && isOpenInvitation(other);
      // The result is ignored on purpose: on another try from the toast, the old invitation may
      // already be withdrawn, and that must not stop the new one. If the request for the new one
      // fails, the list is fetched to see whether the invitation exists after all.
      await api.revokeOrgInvitation(orgId, id).catch(() => {});
      try {
        await api
          .inviteOrgMember(orgId, email, role)
          .catch((failure) =>
            throwUnlessDone(failure, async () => (await api.listOrgInvitations(orgId)).some(isNew)),
          );
        showToast({ tone: 'ok', title: translate('s1.members.resent', { email }) });
      } catch (failure) {
        // The old invitation has been withdrawn, so only this toast keeps its address.
        showToast({
          tone: 'error',
          title: translate('s1.members.notResent'),
          description: `${email}: ${errorText(failure)}`,
          failed: toApiError(failure).request,
          action: { label: translate('s1.members.resend'), onClick: () => void resend(invitation) },
          duration: RESEND_MS,
        });
      }
    });
  };
  const revoke = ({ id }: OrgInvitation) =>
    run(id, async () => {
      // Catching the error here lets run continue, so the list is reloaded and the buttons are
      // released after a failure too.
      try {
        await getApi()!.revokeOrgInvitation(orgId, id);
      } catch (failure) {
        toastFailure('orgset.revokeFailed', failure);
      }
    });

  return (
    <>
      <SettingsGroupHead sub={translate('s1.members.invitesSub')}>
        {translate('s1.members.invites')}
      </SettingsGroupHead>
      {failure ? (
        <SectionError error={failure} onRetry={() => void onChange()} />
      ) : invitations === null ? (
        <SectionSkeleton />
      ) : (
        <SettingsCard>
          {invitations.length === 0 && <SettingsEmpty>{translate('s1.members.invitesNone')}</SettingsEmpty>}
          {invitations.map((invitation) => (
            <SettingsLine
              key={invitation.id}
              lead="mail"
              title={invitation.email}
              sub={invitationText(invitation)}
              end={
                <>
                  {/* Sending again withdraws the old invitation first. Someone who may not send the new one would
                      only lose it. */}
                  {(canInviteAdmins || invitation.role === 'member') && (
                    <Button
                      size="sm"
                      variant="ghost"
                      loading={busyId === invitation.id}
                      disabled={busyId !== null}
                      aria-description={invitation.email}
                      onClick={() => void resend(invitation)}
                    >
                      {translate('s1.members.resend')}
                    </Button>
                  )}
                  <SettingsRowMenu label={translate('s1.members.inviteMore', { email: invitation.email })}>
                    <MenuItem
                      icon="x"
                      tone="danger"
                      disabled={busyId !== null}
                      onSelect={() => void revoke(invitation)}
                    >
                      {translate('s1.members.revoke')}
                    </MenuItem>
                  </SettingsRowMenu>
                </>
              }
            />
          ))}
        </SettingsCard>
      )}
    </>
  );
}
