/*
 * Asks for consent to legal documents and sends the person's answer to the service. The gate reads
 * the shared consent status and mounts the dialog when consent is needed and the person isn't
 * typing. Both answers, agreeing and deferring, go through `run`, which allows one request at a
 * time and passes on the status that the dialog was showing. The dialog never closes itself: it
 * disappears when the shared status no longer asks for consent.
 */
import { Button } from 'bolm-ui/button';
import { ConsentButton } from 'bolm-ui/consent-button';
import { Dialog } from 'bolm-ui/dialog';
import { Group } from 'bolm-ui/group';
import { Icon } from 'bolm-ui/icon';
import { ListRow } from 'bolm-ui/list-row';
import { showToast } from 'bolm-ui/toast';
import { useState } from 'react';
import type { ApiClient } from '@/lib/api/api-client';
import { ApiError } from '@/lib/api/api-error';
import type { LegalConsentStatus } from '@/lib/records/legal';
import { currentLang, translate } from '@/lib/texts/translate';
import { legalDocUrl } from '@/lib/web-links';
import { openUrlExternally } from '@/rich-text/links';
import {
  answerLegalConsent,
  loadLegalConsent,
  useLegalConsent,
  useLegalConsentRefresh,
} from '@/store/session/legal-consent';
import { ErrorBanner } from '@/ui/error-banner';
import { useHasStoppedTyping } from '@/ui/use-has-stopped-typing';
import {
  consentAcceptBody,
  consentButtonKey,
  consentChangelog,
  consentDeferrable,
  consentDocuments,
  consentLeadKey,
  consentTitleKey,
  type KnownDocument,
  needsLegalConsent,
} from './legal-rules';
import './legal-texts';
import './legal-consent.css';

/** Shows the dialog for consent to legal documents while the service asks for it. */
export function LegalConsentGate() {
  useLegalConsentRefresh();
  const status = useLegalConsent();
  const needed = needsLegalConsent(status);
  // Without a needed consent the argument is undefined, so there is nothing to wait for. Otherwise
  // the dialog could take the focus in the middle of a word.
  const ready = useHasStoppedTyping(needed ? 'consent' : undefined);
  return needed && ready ? <LegalConsentDialog status={status} /> : null;
}

function DocumentRow({ document }: { document: KnownDocument }) {
  const changes = consentChangelog(document, currentLang());
  return (
    <div>
      <ListRow
        variant="nav"
        look="card"
        external
        lead={<Icon name="fileText" />}
        title={translate(`legalConsent.doc.${document.document_type}`)}
        sub={translate('legalConsent.version', { version: document.version })}
        onClick={() => openUrlExternally(legalDocUrl(document, currentLang()))}
      />
      {changes && <p className="consent-changes">{changes}</p>}
    </div>
  );
}

function LegalConsentDialog({ status }: { status: LegalConsentStatus }) {
  // Names the running action, so that only its button shows progress while both are disabled.
  const [busy, setBusy] = useState<'accept' | 'defer' | null>(null);
  const [failed, setFailed] = useState(false);
  // Contains only the known document types, in a fixed order, whatever order the service sent.
  const documents = consentDocuments(status);

  const run = async (
    action: 'accept' | 'defer',
    ask: (api: ApiClient) => Promise<LegalConsentStatus>,
  ): Promise<void> => {
    // Disabled buttons aren't enough, because closing the dialog also calls `defer`.
    if (busy) return;
    setBusy(action);
    setFailed(false);
    try {
      // Passes the status that the person saw. If another organisation has been opened since, no
      // request is sent, and without an answer there is no confirmation either.
      const answer = await answerLegalConsent(status, ask);
      if (answer && action === 'accept') showToast({ title: translate('legalConsent.done') });
    } catch (failure) {
      // The deferral was already used up, which isn't an error for the person. The status is
      // reloaded instead, and if it says `deferred`, the dialog closes.
      if (failure instanceof ApiError && failure.code === 'defer_used') await loadLegalConsent(false);
      else {
        setFailed(true);
        // Not awaited, so that both buttons work again immediately. With `true`, a reloaded status
        // of `deferred` leaves the dialog open, and the error stays visible.
        if (action === 'accept') void loadLegalConsent(true);
      }
    } finally {
      setBusy(null);
    }
  };
  // The body is built from the same status that `run` passes on, so it names the versions that
  // were on display.
  const accept = () =>
    run('accept', (api) => api.acceptLegalConsent(consentAcceptBody(status, currentLang())));
  const defer = () => run('defer', (api) => api.deferLegalConsent());

  // Closing the dialog means the same as "Later" and sends a deferral. Where the status doesn't
  // allow that, `dismissible` keeps the dialog open.
  return (
    <Dialog
      title={translate(consentTitleKey(status))}
      description={translate(consentLeadKey(status))}
      dismissible={consentDeferrable(status)}
      closeLabel={status.can_defer ? translate('legalConsent.later') : undefined}
      onClose={() => void defer()}
      quietFocus
      footer={
        <>
          {status.can_defer && (
            <Button
              variant="ghost"
              loading={busy === 'defer'}
              disabled={busy !== null}
              onClick={() => void defer()}
            >
              {translate('legalConsent.later')}
            </Button>
          )}
          <ConsentButton
            about={JSON.stringify(documents)}
            variant="primary"
            loading={busy === 'accept'}
            disabled={busy !== null}
            onClick={() => void accept()}
          >
            {translate(consentButtonKey(status))}
          </ConsentButton>
        </>
      }
    >
      <div className="consent">
        <Group look="card">
          {documents.map((document) => (
            <DocumentRow key={document.document_type} document={document} />
          ))}
        </Group>
        {documents.some((document) => document.document_type === 'dpa') && (
          <p className="bw-hint">{translate('legalConsent.dpaNote')}</p>
        )}
        {failed && <ErrorBanner>{translate('legalConsent.failed')}</ErrorBanner>}
      </div>
    </Dialog>
  );
}
