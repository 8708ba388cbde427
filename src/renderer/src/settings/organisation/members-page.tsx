/*
 * Shows the members of the current organisation and lets the viewer search them, change roles,
 * remove people and invite new ones. The route picks the organisation, useOrgSettingsData supplies
 * the members, and memberRights decides what each row offers. Rows only report choices: a normal
 * role change goes straight to changeRole, while a removal or a transfer of ownership first puts
 * the member into state, which opens a dialog. Role changes and removals end with a reload, so the
 * list shows what the service has stored.
 */
import { SearchField } from 'bolm-ui/search-field';
import { showToast } from 'bolm-ui/toast';
import { useEffect, useState } from 'react';
import { throwUnlessDone } from '@/lib/api/api-error';
import type { OrgMember, OrgRole } from '@/lib/records/people';
import { translate } from '@/lib/texts/translate';
import { getApi, useStore } from '@/store/state';
import { roleLabel, useOrgRole } from '@/ui/org-role';
import { SectionError } from '@/ui/section-states';
import { SegmentedControl } from '@/ui/segmented-control';
import {
  SettingsAddRow,
  SettingsCard,
  SettingsEmpty,
  SettingsNote,
  SettingsPageHead,
} from '@/ui/settings-rows';
import { SectionSkeleton } from '@/ui/skeletons';
import { toastFailure } from '@/ui/use-request';
import { onInviteRequest, takeInviteRequest } from '../open-invite-dialog';
import { InvitationsSection, useInvitations } from './invitations';
import { InviteMembersDialog } from './invite-dialog';
import { loadInviteDraft } from './invite-draft';
import { MakeOwnerDialog, RemoveMemberDialog } from './member-dialogs';
import { MemberRow } from './member-row';
import { type MemberFilter, memberName, memberRights, shownMembers } from './members';
import { useOrgSettingsData } from './use-org-data';
import './texts';
import './organisation.css';

/** With more members than this, the page has a search field. */
const FEW = 5;

export function OrgMembersRoute() {
  // The key gives each organisation a fresh page. Without it, the search text, an open dialog or a
  // busy row would survive a switch to another organisation.
  const { orgId } = useOrgRole();
  return orgId && <OrgMembersPage key={orgId} orgId={orgId} />;
}

/**
 * Opens the invitation dialog when another view requests it, even before this page has loaded, or when there is a
 * draft.
 */
function useInviteDialog(orgId: string, canAdmin: boolean) {
  const [open, setOpen] = useState(false);
  useEffect(() => {
    // Without admin rights the request isn't taken but left pending. The effect runs again when
    // canAdmin changes, so a role that loads late still opens the dialog.
    if (!canAdmin) return;
    const take = () => {
      if (takeInviteRequest()) setOpen(true);
    };
    // A request may have been made before this listener existed, so it is looked for once
    // directly. Later ones arrive through the subscription below, whose return value serves as the
    // effect's cleanup.
    take();
    if (loadInviteDraft(orgId)) setOpen(true);
    return onInviteRequest(take);
  }, [orgId, canAdmin]);
  // Drops an unused request when the page closes. Otherwise, the dialog would open later in another organisation.
  useEffect(() => () => void takeInviteRequest(), []);
  return [open, setOpen] as const;
}

function OrgMembersPage({ orgId }: { orgId: string }) {
  const { role, canAdmin, isOwner } = useOrgRole();
  const myId = useStore((state) => state.profile?.user.id);
  // The invitation dialog uses this name as long as the details of the organisation haven't
  // loaded.
  const listed = useStore((state) => state.orgs.find((each) => each.id === orgId)?.name);
  const { org, members, membersErr, load } = useOrgSettingsData(orgId);
  const invitations = useInvitations(orgId, canAdmin);
  const [search, setSearch] = useState('');
  const [filter, setFilter] = useState<MemberFilter>('all');
  const [inviting, setInviting] = useInviteDialog(orgId, canAdmin);
  // The member itself serves as the open state of the dialog: null means closed, and the dialog
  // gets the member as it was when the menu item was chosen.
  const [removing, setRemoving] = useState<OrgMember | null>(null);
  const [newOwner, setNewOwner] = useState<OrgMember | null>(null);
  // Holds a single id, so that only the role menu of the member being changed is disabled.
  const [busyId, setBusyId] = useState<string | null>(null);

  // Sends a role change, reports the result in a toast and reloads. The role menu and the
  // ownership dialog both end here. A refused request is caught inside, so the callers needn't
  // handle it.
  const changeRole = async (member: OrgMember, next: OrgRole) => {
    const name = memberName(member);
    setBusyId(member.user_id);
    const api = getApi()!;
    // Asks the service whether the member already has the wanted role, which settles an unclear
    // failure. For example, a transfer to Jonas goes through but its answer is lost, and the
    // repeated request gets a 403. The list then shows Jonas as the owner, so the change counts as
    // done.
    const hasRole = async () =>
      (await api.listOrgMembers(orgId)).some(
        ({ user_id, role }) => user_id === member.user_id && role === next,
      );
    try {
      await api
        .setOrgMemberRole(orgId, member.user_id, next)
        .catch((failure) => throwUnlessDone(failure, hasRole));
      showToast({ tone: 'ok', title: translate('orgset.roleChanged', { name, role: roleLabel(next) }) });
    } catch (failure) {
      toastFailure('orgset.roleFailed', failure);
    }
    // Also reloads after a failure, because somebody else may have changed the role.
    await load();
    // Cleared only after the reload. Earlier, the menu would be usable again while it still showed
    // the old role.
    setBusyId(null);
  };

  // Counts all members, not the ones found. Otherwise, a search that leaves two rows would remove
  // the search field itself.
  const count = members?.length ?? 0;
  // A short list ignores the filter and the search. If a removal takes the list from 6 members to
  // 5, the tools disappear, and a search text left in the state would otherwise hide people with
  // no way to clear it.
  const shown = count > FEW ? shownMembers(members ?? [], filter, search) : shownMembers(members ?? []);
  return (
    <>
      <SettingsPageHead
        title={translate('orgset.members')}
        sub={
          members &&
          (count === 1 ? translate('s1.members.subOne') : translate('s1.members.subCount', { n: count }))
        }
      />
      {!canAdmin && <SettingsNote>{translate('s1.members.readOnly')}</SettingsNote>}
      {count > FEW && (
        <div className="member-tools">
          <SearchField value={search} onChange={setSearch} placeholder={translate('s1.members.search')} />
          <SegmentedControl
            label={translate('orgset.members')}
            options={[
              { value: 'all', label: translate('s1.members.filterAll') },
              { value: 'admins', label: translate('s1.members.filterAdmins') },
            ]}
            value={filter}
            onChange={setFilter}
          />
        </div>
      )}
      {members ? (
        <SettingsCard>
          {shown.length === 0 && search.trim() && (
            <SettingsEmpty>{translate('s1.members.none', { q: search.trim() })}</SettingsEmpty>
          )}
          {shown.map((member) => (
            <MemberRow
              key={member.user_id}
              member={member}
              isMe={member.user_id === myId}
              rights={memberRights({ id: myId, role }, member)}
              busy={busyId === member.user_id}
              onRole={(next) => void changeRole(member, next)}
              onMakeOwner={() => setNewOwner(member)}
              onRemove={() => setRemoving(member)}
            />
          ))}
          {canAdmin && (
            <SettingsAddRow icon="userPlus" onClick={() => setInviting(true)}>
              {translate('s1.members.invite')}
            </SettingsAddRow>
          )}
        </SettingsCard>
      ) : membersErr !== undefined ? (
        <SectionError
          error={membersErr}
          title={translate('orgset.membersFailed')}
          onRetry={() => void load()}
        />
      ) : (
        <SectionSkeleton />
      )}
      {/* Appears only after the members, which would otherwise push it down. */}
      {canAdmin && (members || membersErr !== undefined) && (
        <InvitationsSection
          orgId={orgId}
          invitations={invitations.data}
          failure={invitations.failure}
          canInviteAdmins={isOwner}
          onChange={invitations.load}
        />
      )}

      {inviting && (
        <InviteMembersDialog
          orgId={orgId}
          orgName={org?.name ?? listed}
          canInviteAdmins={isOwner}
          onClose={() => setInviting(false)}
          onSent={() => void invitations.load()}
        />
      )}
      {removing && (
        <RemoveMemberDialog
          orgId={orgId}
          member={removing}
          onClose={() => setRemoving(null)}
          onDone={() => void load()}
        />
      )}
      {newOwner && (
        <MakeOwnerDialog
          member={newOwner}
          onClose={() => setNewOwner(null)}
          onConfirm={() => void changeRole(newOwner, 'owner')}
        />
      )}
    </>
  );
}
