/*
 * Shows the general settings of one organisation: a menu for transferring, leaving and deleting
 * it, the profile form, and the sections below. The organisation and its members come from
 * useOrgSettingsData, while the role and the user's id come from shared state. At most one dialog
 * is open, held in a single state value, and the choice between the two leaving dialogs is made
 * while rendering.
 */
import { Button } from 'bolm-ui/button';
import { MenuItem, MenuSeparator } from 'bolm-ui/menu';
import { useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { patchOrg } from '@/store/session/org-list';
import { useStore } from '@/store/state';
import { ErrorBanner } from '@/ui/error-banner';
import { useOrgRole } from '@/ui/org-role';
import { SectionError } from '@/ui/section-states';
import { SettingsPageHead } from '@/ui/settings-rows';
import { SectionSkeleton } from '@/ui/skeletons';
import { openSettings } from '@/ui/window-events';
import { DeleteOrgDialog, LeaveOrgDialog, SoleOwnerDialog } from './leaving-dialogs';
import { OrgLegalSection } from './legal-section';
import { OrgProfileForm } from './profile-form';
import { RuntimeAckSection } from './runtime-ack-section';
import { useOrgSettingsData } from './use-org-data';

type Dialog = 'leave' | 'delete' | null;

export function OrgGeneralPage({ orgId }: { orgId: string }) {
  const { canAdmin, isOwner } = useOrgRole();
  const userId = useStore((state) => state.profile?.user.id);
  // The store's list often knows the name before the full record has arrived, so the heading and
  // the dialogs can use it in the meantime.
  const listed = useStore((state) => state.orgs.find((org) => org.id === orgId)?.name);
  const { org, setOrg, members, loadErr, load } = useOrgSettingsData(orgId);
  const [dialog, setDialog] = useState<Dialog>(null);
  const name = org?.name ?? listed ?? '';
  // Counts as true while the members are still unknown: null becomes an empty list, 0 owners is at
  // most 1, and an owner is sent to the members page instead of being offered to leave. With two
  // loaded owners it is false. Anyone who isn't an owner can leave without this check.
  const isSoleOwner = isOwner && (members ?? []).filter(({ role }) => role === 'owner').length <= 1;
  const close = () => setDialog(null);
  const retry = (
    <Button size="sm" variant="ghost" icon="refresh" onClick={() => void load()}>
      {translate('retry')}
    </Button>
  );

  // A loaded organisation stays visible when a later load fails, with the error in a banner above
  // the form. The error takes the place of the form only if there is no record yet, and the
  // skeleton appears only without record and error.
  return (
    <>
      <SettingsPageHead
        title={translate('s1.orgGeneral')}
        sub={translate(canAdmin ? 's1.org.sub' : 's1.org.subRead', { name: name || '…' })}
        menuLabel={translate('s1.moreAbout', { name })}
        menu={
          <>
            {isOwner && (
              <>
                <MenuItem icon="swap" onSelect={() => openSettings('members')}>
                  {translate('s1.org.transfer')}
                </MenuItem>
                <MenuSeparator />
              </>
            )}
            <MenuItem icon="logout" disabled={!userId} onSelect={() => setDialog('leave')}>
              {translate('s1.org.leave')}
            </MenuItem>
            {isOwner && (
              <MenuItem icon="trash" tone="danger" onSelect={() => setDialog('delete')}>
                {translate('s1.org.delete')}
              </MenuItem>
            )}
          </>
        }
      />
      {org ? (
        <>
          {loadErr !== undefined && <ErrorBanner action={retry}>{loadErr}</ErrorBanner>}
          <OrgProfileForm
            org={org}
            canAdmin={canAdmin}
            onChange={(fields) => {
              // The record may be gone by now. Then it stays empty instead of becoming an object
              // with only the changed fields.
              setOrg((now) => now && { ...now, ...fields });
              // The list in the store holds its own copy of these fields, so it gets the same
              // change.
              patchOrg(orgId, fields);
            }}
          />
        </>
      ) : loadErr !== undefined ? (
        <SectionError
          error={loadErr}
          title={translate('orgset.loadFailed')}
          unavailableTitle={translate('orgset.unavailable')}
          onRetry={() => void load()}
        />
      ) : (
        <div className="org-form-room">
          <SectionSkeleton />
        </div>
      )}
      <RuntimeAckSection orgId={orgId} />
      <OrgLegalSection orgId={orgId} name={name} canAdmin={canAdmin} />

      {dialog === 'delete' && <DeleteOrgDialog orgId={orgId} name={name} onClose={close} />}
      {dialog === 'leave' && isSoleOwner && <SoleOwnerDialog name={name} onClose={close} />}
      {dialog === 'leave' && !isSoleOwner && userId && (
        <LeaveOrgDialog orgId={orgId} name={name} userId={userId} onClose={close} />
      )}
    </>
  );
}
