/*
 * Draws the page that asks for an update, with every value taken from `useUpdateLock`. That hook
 * decides the texts, the progress and what a click does, while this component has no state of its
 * own.
 */
import { ProgressBar } from 'bolm-ui/progress-bar';
import { AuthHeading, AuthMessage, PrimaryAuthButton } from '@/account/auth-kit';
import { AuthWindow } from '@/account/auth-window';
import { useUpdateLock } from '@/app/version-policy/update-lock';
import { translate } from '@/lib/texts/translate';

const TITLE_ID = 'update-lock-title';

/** Replaces the whole page when the service no longer supports this version. */
export function UpdateLockScreen() {
  // A null `percent` means that there is no progress to show, so a busy button shows that itself.
  // With a number, the bar appears and the button is disabled instead. The bar takes a fraction:
  // 41.5 becomes 0.415.
  const { message, failed, busy, percent, label, press } = useUpdateLock();
  return (
    <AuthWindow mood="idle" gate="update">
      <div role="alertdialog" aria-labelledby={TITLE_ID}>
        <AuthHeading
          id={TITLE_ID}
          title={translate('update.blockedTitle')}
          sub={translate('update.blockedText')}
        />
        {message && <p>{message}</p>}
        {percent !== null && !failed && (
          <ProgressBar value={percent / 100} label={translate('update.progress')} />
        )}
        <PrimaryAuthButton
          type="button"
          busy={busy && percent === null}
          disabled={busy && percent !== null}
          onClick={press}
        >
          {label}
        </PrimaryAuthButton>
        {failed && <AuthMessage tone="err">{translate('update.failed')}</AuthMessage>}
      </div>
    </AuthWindow>
  );
}
