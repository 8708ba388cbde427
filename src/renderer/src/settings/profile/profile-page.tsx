import { Button } from 'bolm-ui/button';
import { useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { getBridge, setState, useStore } from '@/store/state';
import { ConfirmDialog } from '@/ui/confirm-dialog';
import { HumanAvatar } from '@/ui/human-avatar';
import { useHumansIndex, useMyDisplayName } from '@/ui/people';
import { SettingsCard, SettingsField, SettingsPageHead } from '@/ui/settings-rows';
import { AddressingSection } from './addressing-section';
import './profile-texts';

function SignOutDialog({ onClose }: { onClose: () => void }) {
  return (
    <ConfirmDialog
      mark="logout"
      tone="primary"
      title={translate('s1.acc.logoutTitle')}
      confirm={translate('settings.logout')}
      onClose={onClose}
      onConfirm={() => {
        onClose();
        // Whoever signs in again comes back to their conversations, not to the button that signed them out.
        setState({ settingsOpen: null });
        void getBridge()?.logout();
      }}
    >
      {translate('s1.acc.logoutText')}
    </ConfirmDialog>
  );
}

export function ProfilePage() {
  const [signingOut, setSigningOut] = useState(false);
  const user = useStore((state) => state.profile?.user);
  const { me } = useHumansIndex();
  const name = useMyDisplayName();
  const photo = user?.avatarUrl ?? me?.avatar_url;
  return (
    <>
      <SettingsPageHead
        title={translate('s1.profile')}
        sub={translate('s1.acc.sub')}
        end={
          <Button size="sm" icon="logout" onClick={() => setSigningOut(true)}>
            {translate('settings.logout')}
          </Button>
        }
      />
      <SettingsCard>
        <SettingsField
          title={translate('s1.acc.photo')}
          sub={translate(photo ? 's1.acc.photoOwn' : 's1.acc.photoInitials')}
        >
          <HumanAvatar human={{ name, avatar_url: photo }} size={36} />
        </SettingsField>
        <SettingsField title={translate('s1.acc.name')} sub={translate('s1.acc.nameHint')}>
          {name || '—'}
        </SettingsField>
        <SettingsField title={translate('s1.acc.email')} sub={translate('s1.acc.emailHint')}>
          {user?.email || '—'}
        </SettingsField>
      </SettingsCard>
      <AddressingSection />
      {signingOut && <SignOutDialog onClose={() => setSigningOut(false)} />}
    </>
  );
}
