/*
 * Shows the settings page where a person opens the legal texts, sees which versions they accepted
 * and starts a review of pending ones. LegalSettingsSection triggers the load but takes the status
 * from the consent store through a hook, so the end of the load only ends the loading state. The
 * status passes down to Consent, which splits it into the accepted versions and a notice for
 * pending documents. acceptanceText turns each acceptance into one line of text, with the version
 * check from the legal rules.
 */
import { Button } from 'bolm-ui/button';
import { Notice } from 'bolm-ui/notice';
import { useCallback, useEffect, useState } from 'react';
import type { LegalAcceptance, LegalConsentStatus } from '@/lib/records/legal';
import { currentLang, type TextKey, translate } from '@/lib/texts/translate';
import { imprintUrl, legalPageUrl } from '@/lib/web-links';
import { openUrlExternally } from '@/rich-text/links';
import {
  legalConsentError,
  loadLegalConsent,
  normalizeConsentStatus,
  setLegalConsent,
  useLegalConsent,
} from '@/store/session/legal-consent';
import { getPlatformConfig, useStore } from '@/store/state';
import { formatLongDate } from '@/ui/dates';
import { SectionError } from '@/ui/section-states';
import {
  SettingsCard,
  SettingsField,
  SettingsGroupHead,
  SettingsLine,
  SettingsPageHead,
} from '@/ui/settings-rows';
import { SectionSkeleton } from '@/ui/skeletons';
import { isCurrentAcceptance, legalMenuKey } from './legal-rules';
import './legal-texts';

/**
 * Holds text keys and functions instead of finished texts and addresses, so a click opens the page
 * in the language that is current at that moment.
 */
const LEGAL_DOCUMENT_LINKS: readonly { key: TextKey; address: (lang: string) => string }[] = [
  { key: 'legal.imprint', address: imprintUrl },
  { key: 'legal.privacy', address: (lang) => legalPageUrl('privacy', lang) },
  { key: 'legal.terms', address: (lang) => legalPageUrl('terms', lang) },
];

interface Words {
  accepted: TextKey;
  /** The text for a person who accepted an older version. Omitted if the newer one needs no new consent. */
  outdated?: TextKey;
  none: TextKey;
}

function acceptanceText(acceptance: LegalAcceptance | undefined, words: Words): string {
  const { accepted_version: accepted, accepted_at: at, current_version: current } = acceptance ?? {};
  // A record without an accepted version or a time counts as no acceptance. If it still has a
  // current version, say 3, the text names version 3; without a record it shows a dash.
  if (!acceptance || !accepted || !at) return translate(words.none, { version: current ?? '—' });
  // With version 2 accepted and 3 current, the terms get the outdated text with both numbers. The
  // privacy line passes no outdated key, so it goes on to the accepted text with version 2 and its
  // date. An unknown current version also counts as outdated here and appears as a dash.
  if (words.outdated && !isCurrentAcceptance(acceptance)) {
    return translate(words.outdated, { accepted, current: current ?? '—' });
  }
  return translate(words.accepted, { version: accepted, date: formatLongDate(at) });
}

function Acceptances({ accepted }: { accepted: NonNullable<LegalConsentStatus['accepted']> }) {
  return (
    <SettingsCard>
      <SettingsLine
        title={translate('legal.terms')}
        sub={acceptanceText(accepted.terms, {
          accepted: 'legal.termsAccepted',
          outdated: 'legal.termsOutdated',
          none: 'legal.termsNone',
        })}
      />
      <SettingsLine
        title={translate('legal.privacy')}
        sub={acceptanceText(accepted.privacy, { accepted: 'legal.privacySeen', none: 'legal.privacyInfo' })}
      />
      {accepted.dpa && (
        <SettingsLine
          title={translate('s1.legal.dpa')}
          sub={acceptanceText(accepted.dpa, {
            accepted: 'legal.dpaAccepted',
            outdated: 'legal.dpaOutdated',
            none: 'legal.dpaNone',
          })}
        />
      )}
    </SettingsCard>
  );
}

function Consent({ status }: { status: LegalConsentStatus }) {
  // Null if no pending document has texts in the app, which hides the notice. The accepted
  // versions above don't depend on it, so either part can appear without the other.
  const review = legalMenuKey(status);
  return (
    <>
      {status.accepted && <Acceptances accepted={status.accepted} />}
      {review && (
        <Notice
          tone="info"
          action={
            <Button
              size="sm"
              variant="primary"
              onClick={() => setLegalConsent(normalizeConsentStatus(status))}
            >
              {translate(review)}
            </Button>
          }
        >
          {translate(status.requires_consent ? 'legal.pendingConsent' : 'legal.pending')}
        </Notice>
      )}
    </>
  );
}

/** The settings page with the legal documents, the person's consents and the version of the app. */
export function LegalSettingsSection() {
  const status = useLegalConsent();
  // Starts as true, so that the first render shows the skeleton and not the error, as the effect
  // that loads runs only after it. Once there is a status, this flag no longer matters: a reload
  // keeps the old content visible.
  const [loading, setLoading] = useState(true);
  // Keeps the same identity across renders, so the effect below doesn't run again after each one.
  // The retry button uses it too.
  const load = useCallback(() => {
    setLoading(true);
    void loadLegalConsent().then(() => setLoading(false));
  }, []);
  // Not passed to the load. It is only a dependency of the effect, so that a change of
  // organisation loads again.
  const place = useStore((state) => state.contextOrgId);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each organisation has its own status
  useEffect(load, [load, place]);
  const version = getPlatformConfig()?.version || '—';
  return (
    <>
      <SettingsPageHead title={translate('settings.legal')} />
      <SettingsGroupHead sub={translate('s1.legal.docsSub')}>{translate('s1.legal.docs')}</SettingsGroupHead>
      <SettingsCard>
        {LEGAL_DOCUMENT_LINKS.map(({ key, address }) => (
          <SettingsLine
            key={key}
            title={translate(key)}
            end={
              <Button
                size="sm"
                variant="ghost"
                icon="external"
                aria-label={`${translate('s1.legal.open')}: ${translate(key)}`}
                onClick={() => openUrlExternally(address(currentLang()))}
              >
                {translate('s1.legal.open')}
              </Button>
            }
          />
        ))}
      </SettingsCard>
      <SettingsGroupHead>{translate('legal.consent')}</SettingsGroupHead>
      {status && <Consent status={status} />}
      {!status && loading && <SectionSkeleton />}
      {!status && !loading && (
        <SectionError
          error={legalConsentError()}
          title={translate('legal.statusFailed')}
          unavailableTitle={translate('legal.statusUnavailable')}
          onRetry={load}
        />
      )}
      <SettingsCard>
        <SettingsField title={translate('legal.version')}>
          <code>{translate('legal.versionValue', { version })}</code>
        </SettingsField>
      </SettingsCard>
    </>
  );
}
