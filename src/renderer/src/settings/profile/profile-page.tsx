/*
 * Builds the account page: a read-only identity card, the sections for form of address and voice,
 * the state of the data export, and a menu for export, workshop download, sign-out and deletion.
 * One useDataExport result is shared by the menu and the status section, so both follow the same
 * request. The menu either starts an action directly or opens a dialog, and a single state value
 * holds which dialog is open. Failures of the workshop download end in a toast, while export
 * failures stay in the shared export state.
 */
import { MenuItem, MenuSeparator } from 'bolm-ui/menu';
import { showToast } from 'bolm-ui/toast';
import { useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { signOut } from '@/store/session/settings';
import { getState, useStore } from '@/store/state';
import { ConfirmDialog } from '@/ui/confirm-dialog';
import { errorText } from '@/ui/errors';
import { HumanAvatar } from '@/ui/human-avatar';
import { leavePage } from '@/ui/leave-page';
import { useHumansIndex } from '@/ui/people';
import { SettingsCard, SettingsField, SettingsPageHead } from '@/ui/settings-rows';
import { AddressingSection } from './addressing-section';
import { DataExportStatus } from './data-export-status';
import { DeleteAccountDialog } from './delete-account-dialog';
import { useDataExport } from './use-data-export';
import { VoiceLanguageSection } from './voice-section';
import { openWorkspaceArchive } from './workspace-archive';
import './texts';
import './profile.css';

function SignOutDialog({ onClose }: { onClose: () => void }) {
  return (
    <ConfirmDialog
      mark="logout"
      tone="primary"
      title={translate('s1.acc.logoutTitle')}
      confirm={translate('settings.logout')}
      onClose={onClose}
      onConfirm={() => {
        // The dialog is closed before leavePage is called. signOut is handed over as a callback,
        // so it starts only when leavePage runs it, not at the moment of confirming.
        onClose();
        leavePage(() => void signOut());
      }}
    >
      {translate('s1.acc.logoutText')}
    </ConfirmDialog>
  );
}

async function downloadWorkshop(): Promise<void> {
  // Reads the state at the moment of the click, which is enough for an event handler and needs no
  // subscription.
  const { contextOrgId, orgs } = getState();
  // A null contextOrgId matches no organisation and gives the personal label; an organisation with
  // an empty name gets that label too. The name is used only in the error text.
  const name = orgs.find(({ id }) => id === contextOrgId)?.name || translate('org.personal');
  try {
    await openWorkspaceArchive(contextOrgId, name);
  } catch (failure) {
    // openWorkspaceArchive throws an error whose message is already translated. It has to be
    // caught here, because the menu drops the promise with void.
    showToast({ tone: 'error', title: errorText(failure) });
  }
}

/** Shows how others see the person. Nothing can be edited here. */
function IdentityCard() {
  const user = useStore((state) => state.profile?.user);
  const { me } = useHumansIndex();
  // Empty parts are filtered out before joining, so a first name "Nora" without a last name gives
  // "Nora" and no trailing space. The people index is asked only when both parts are empty.
  const name = [user?.firstName, user?.lastName].filter(Boolean).join(' ') || me?.name || '';
  // Only null or undefined falls through to the people index. An empty avatarUrl is kept and
  // counts as no photo in the hint below.
  const photo = user?.avatarUrl ?? me?.avatar_url;
  return (
    <SettingsCard>
      <SettingsField
        title={translate('s1.acc.photo')}
        sub={translate(photo ? 's1.acc.photoOwn' : 's1.acc.photoInitials')}
      >
        <HumanAvatar human={{ name: name || user?.email || '', avatar_url: photo }} size={36} />
      </SettingsField>
      <SettingsField title={translate('s1.acc.name')} sub={translate('s1.acc.nameHint')}>
        {name || '—'}
      </SettingsField>
      <SettingsField title={translate('s1.acc.email')} sub={translate('s1.acc.emailHint')}>
        {user?.email || '—'}
      </SettingsField>
    </SettingsCard>
  );
}

export function ProfilePage() {
  const [dialog, setDialog] = useState<'signOut' | 'delete' | null>(null);
  const ex = useDataExport();
  const close = () => setDialog(null);
  const requestExport = async () => {
    // Only success is announced here. On failure, request resolves to false and has already put
    // its text into ex.error.
    if (await ex.request()) showToast({ tone: 'ok', title: translate('s1.acc.exportStarted') });
  };
  return (
    <>
      <SettingsPageHead
        title={translate('s1.profile')}
        sub={translate('s1.acc.sub')}
        menuLabel={translate('s1.acc.more')}
        menu={
          <>
            <MenuItem
              icon="download"
              disabled={ex.busy || ex.underWay || ex.unavailable}
              onSelect={() => void requestExport()}
            >
              {translate('data.export')}
            </MenuItem>
            <MenuItem icon="box" onSelect={() => void downloadWorkshop()}>
              {translate('s1.acc.workspace')}
            </MenuItem>
            <MenuItem icon="logout" onSelect={() => setDialog('signOut')}>
              {translate('s1.acc.logout')}
            </MenuItem>
            <MenuSeparator />
            <MenuItem icon="trash" tone="danger" onSelect={() => setDialog('delete')}>
              {translate('s1.acc.delete')}
            </MenuItem>
          </>
        }
      />
      <IdentityCard />
      <AddressingSection />
      <VoiceLanguageSection />
      <DataExportStatus ex={ex} onAgain={() => void requestExport()} />

      {dialog === 'signOut' && <SignOutDialog onClose={close} />}
      {dialog === 'delete' && (
        <DeleteAccountDialog
          onClose={close}
          onExport={() => {
            // Closes the deletion dialog first, so the export runs on the page behind it and its
            // progress appears in DataExportStatus.
            close();
            void requestExport();
          }}
        />
      )}
    </>
  );
}
