/*
 * Shows the outcome of a connection test: a single confirmation if all went well, otherwise one
 * result each for receiving and sending.
 */
import { Notice } from 'bolm-ui/notice';
import type { MailboxTest } from '@/lib/api/mailboxes';
import { translate } from '@/lib/texts/translate';
import { ErrorBanner } from '@/ui/error-banner';

function Part({ label, part }: { label: string; part: MailboxTest['imap'] }) {
  if (!part.ok) {
    return (
      <ErrorBanner remote lead={label}>
        {part.error ?? ''}
      </ErrorBanner>
    );
  }
  return (
    <Notice tone="ok">
      <b>{label}</b> {translate('mail.partOk')}
    </Notice>
  );
}

export function MailboxTestResult({ test }: { test: MailboxTest }) {
  if (test.ok) {
    return (
      <Notice tone="ok" role="status">
        <b>{translate('mail.testOk')}</b> {translate('mail.testOkHint')}
      </Notice>
    );
  }
  // Both parts are shown although one may have passed, so that the person sees which server needs
  // a correction.
  return (
    <>
      <Part label={translate('mail.receive')} part={test.imap} />
      <Part label={translate('mail.send')} part={test.smtp} />
    </>
  );
}
