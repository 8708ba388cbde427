/*
 * Builds the security settings from one status request: passkeys, two-factor sign-in with its
 * recovery codes, and the password reset. The parts don't edit the status; they call back, and the
 * page loads it again. Until a status has arrived, the page shows a skeleton or, after a failure,
 * an error with a retry. Once there is one, a later failure appears as a banner above the content,
 * which stays in place.
 */
import { Button } from 'bolm-ui/button';
import { Switch } from 'bolm-ui/switch';
import { useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { formatLongDate } from '@/ui/dates';
import { ErrorBanner } from '@/ui/error-banner';
import { SectionError } from '@/ui/section-states';
import { SettingsCard, SettingsField, SettingsGroupHead, SettingsPageHead } from '@/ui/settings-rows';
import { SectionSkeleton } from '@/ui/skeletons';
import { useLatestLoad } from '@/ui/use-latest-load';
import { getTwoFactorStatus, type TwoFactorStatus } from '../auth-service';
import { authAccess } from './access';
import { PasskeyList } from './passkey-list';
import { PasswordResetRow } from './password-reset-row';
import { RecoveryCodesRegenerateDialog, TotpDisableDialog } from './proof-dialogs';
import { TotpSetupDialog } from './totp-setup-dialog';
import '../texts';
import './texts';
import './security.css';

/**
 * Returns null without a request when there is no access.
 */
async function askStatus(): Promise<TwoFactorStatus | null> {
  const access = authAccess();
  return access && getTwoFactorStatus(access.apiBase, access.token);
}

function totpText({ totpEnabled, enabledAt, available }: TwoFactorStatus): string {
  // Checked before `available`, so a second factor that is on is shown with its date even if the
  // service currently doesn't offer it.
  if (totpEnabled) return translate('s1.sec.totpOn', { date: formatLongDate(enabledAt) });
  return translate(available ? 's1.sec.totpOff' : 'security.unavailable');
}

/**
 * Each dialog needs just onClose, so the page can render whichever is chosen through one element.
 * The keys also serve as the type of the `open` state.
 */
const DIALOGS = {
  setup: TotpSetupDialog,
  disable: TotpDisableDialog,
  regen: RecoveryCodesRegenerateDialog,
};

/**
 * The switch is blocked when two-factor sign-in is off and unavailable. If it is on, the switch
 * works regardless, so that it can still be turned off.
 */
export function SecuritySettingsPage() {
  const { data: status, failure, load } = useLatestLoad(null, askStatus);
  const [open, setOpen] = useState<keyof typeof DIALOGS | null>(null);
  // Capitalised because JSX takes a lower-case name for an HTML tag.
  const Dialog = open && DIALOGS[open];
  const reload = () => void load();

  return (
    <>
      <SettingsPageHead title={translate('s1.security')} sub={translate('s1.sec.sub')} />
      {status ? (
        <>
          {failure !== null && <ErrorBanner onRetry={reload}>{failure}</ErrorBanner>}
          <PasskeyList passkeys={status.passkeys} onChange={reload} />
          <SettingsGroupHead>{translate('security.totp')}</SettingsGroupHead>
          <SettingsCard>
            <SettingsField title={translate('s1.sec.totpLine')} sub={totpText(status)}>
              {/* Shows the setting that the service has stored. A click only opens the dialog that can change it. */}
              <Switch
                label={translate('security.totp')}
                on={status.totpEnabled}
                disabled={!status.totpEnabled && !status.available}
                onChange={(on) => setOpen(on ? 'setup' : 'disable')}
              />
            </SettingsField>
            {status.totpEnabled && (
              <SettingsField
                title={translate('s1.sec.codes')}
                sub={translate('s1.sec.codesLeft', { n: status.recoveryCodesLeft })}
              >
                <Button size="sm" variant="ghost" onClick={() => setOpen('regen')}>
                  {translate('security.newCodes')}
                </Button>
              </SettingsField>
            )}
          </SettingsCard>
          <PasswordResetRow />
        </>
      ) : failure === null ? (
        <SectionSkeleton />
      ) : (
        <SectionError
          error={failure}
          title={translate('security.loadFailed')}
          unavailableTitle={translate('security.sectionUnavailable')}
          onRetry={reload}
        />
      )}
      {Dialog && (
        <Dialog
          onClose={() => {
            // Reloads after every close, even a cancelled one, because the dialogs don't tell the
            // page whether anything changed. Without it the switch would keep showing the old
            // setting.
            setOpen(null);
            reload();
          }}
        />
      )}
    </>
  );
}
