/*
 * Turns on two-factor sign-in in stages, each with its own state. On opening, it asks the service
 * for a setup and shows it as a picture to scan and a secret to copy. The person then types a
 * code, which is sent together with the choice to sign out elsewhere. The recovery codes in the
 * answer replace the form, and a new token, if there is one, is put to use when the person
 * dismisses them.
 */
import { Button } from 'bolm-ui/button';
import { Checkbox } from 'bolm-ui/checkbox';
import { Spinner } from 'bolm-ui/spinner';
import { TextField } from 'bolm-ui/text-field';
import { showToast } from 'bolm-ui/toast';
import { useState } from 'react';
import { currentLang, translate } from '@/lib/texts/translate';
import { renewSession } from '@/store/session/session-end';
import { ErrorHint } from '@/ui/error-banner';
import { SettingsDialog } from '@/ui/settings-controls';
import { useAttempt } from '@/ui/use-attempt';
import { useLoad } from '@/ui/use-load';
import { enableTotp, setupTotp, type TotpSetup } from '../auth-service';
import { classifyTwoFactorCode } from '../two-factor-code';
import { authAccess, securityErrorText } from './access';
import { CopyButton } from './copy-button';
import { RecoveryCodesDialog } from './recovery-codes-dialog';
import { useRecoveryCodesGuard } from './use-recovery-codes-guard';

/** The maximum length of a typed code: six digits and a separator. */
const CODE_MAX = 7;

/** Without scrolling, because the picture to scan is above the field. */
const focusField = (field: HTMLInputElement | null) => field?.focus({ preventScroll: true });

/**
 * An error means different things for the layout. Without a setup, loading has failed, so the
 * spinner and the enable button disappear and the cancel button remains. With a setup, the code
 * was refused or malformed, so the form and the button stay for another try.
 */
export function TotpSetupDialog({ onClose }: { onClose: () => void }) {
  const [setup, setSetup] = useState<TotpSetup | null>(null);
  const [code, setCode] = useState('');
  const [signOutOthers, setSignOutOthers] = useState(false);
  // Once this is set, the second factor is already on at the service, and closing the dialog no
  // longer undoes anything.
  const [enabled, setEnabled] = useState<{ recoveryCodes: string[]; token?: string } | null>(null);
  const { busy, error, setError, attempt } = useAttempt(securityErrorText);

  // `busy` alone would end the guard when the answer arrives, and `enabled` alone would leave the
  // request uncovered.
  useRecoveryCodesGuard(busy || enabled !== null);
  useLoad(null, async (isLatest) => {
    const access = authAccess();
    if (!access) return;
    try {
      const answer = await setupTotp(access.apiBase, access.token);
      // An outdated answer is dropped, and so is an outdated failure below, so neither can
      // overwrite the state of a newer load.
      if (isLatest()) setSetup(answer);
    } catch (failure) {
      if (isLatest()) setError(securityErrorText(failure));
    }
  });

  const enable = () => {
    const access = authAccess();
    if (!setup || !access) return;
    // The proof form accepts any kind of code that classifyTwoFactorCode recognises, but here it
    // has to be 'totp', since it confirms the setup just shown. A wrong format is reported without
    // a request.
    if (classifyTwoFactorCode(code) !== 'totp') return setError(translate('tfa.format'));
    attempt(async () => {
      // If the request throws, setEnabled isn't reached, so the form keeps its code and can be
      // sent again.
      setEnabled(await enableTotp(access.apiBase, access.token, code, signOutOthers, currentLang()));
    });
  };

  if (enabled) {
    const finish = () => {
      showToast({ tone: 'ok', title: translate('security.enabledToast') });
      // A new token restarts the session, so wait until the person has saved the recovery codes.
      if (enabled.token) renewSession(enabled.token);
      // When the parent unmounts the dialog, the guard's cleanup releases the session and passes
      // on a link that was held back.
      onClose();
    };
    // An answer without codes still leads to this dialog, so that finish can run and a new token
    // isn't lost.
    return <RecoveryCodesDialog codes={enabled.recoveryCodes ?? []} onDone={finish} />;
  }

  return (
    <SettingsDialog
      title={translate('security.setupTitle')}
      onClose={() => busy || onClose()}
      footer={
        <>
          <Button variant="ghost" disabled={busy} onClick={onClose}>
            {translate('cancel')}
          </Button>
          {(setup || !error) && (
            <Button variant="primary" disabled={!setup} loading={busy} onClick={enable}>
              {translate('security.enable')}
            </Button>
          )}
        </>
      }
    >
      {setup ? (
        <>
          <p>{translate('security.setupScan')}</p>
          <img
            className="totp-picture"
            src={`data:image/svg+xml,${encodeURIComponent(setup.qrSvg)}`}
            alt={translate('security.qrAlt')}
          />
          <p>{translate('security.setupManual', { account: setup.account })}</p>
          <div className="totp-secret">
            <code>{setup.secretGrouped}</code>
            <CopyButton text={setup.secret} label={translate('security.copy')} />
          </div>
          <TextField
            label={translate('security.setupCode')}
            value={code}
            onChange={(event) => setCode(event.target.value)}
            onKeyDown={(event) => event.key === 'Enter' && enable()}
            maxLength={CODE_MAX}
            inputMode="numeric"
            autoComplete="one-time-code"
            placeholder="123456"
            mono
            ref={focusField}
          />
          <Checkbox
            checked={signOutOthers}
            onChange={setSignOutOthers}
            sub={translate('security.signOutOthersHint')}
          >
            {translate('security.signOutOthers')}
          </Checkbox>
        </>
      ) : (
        !error && (
          <p className="security-wait" role="status">
            <Spinner size={14} label="" />
            {translate('loading')}
          </p>
        )
      )}
      <ErrorHint>{error}</ErrorHint>
    </SettingsDialog>
  );
}
