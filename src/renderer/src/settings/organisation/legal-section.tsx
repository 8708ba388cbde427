/*
 * Shows administrators the data processing agreement of their organisation, with buttons for
 * opening it and for requesting a signed copy by email. The agreement is loaded whenever the
 * organisation changes, and one state value holds either the answer or the stage of loading. The
 * section disappears for everyone else and after a failed load, without an error message.
 */
import { Button } from 'bolm-ui/button';
import { Skeleton } from 'bolm-ui/skeleton';
import { useState } from 'react';
import type { OrgDpa } from '@/lib/records/people';
import { currentLang, translate } from '@/lib/texts/translate';
import { openUrlExternally } from '@/rich-text/links';
import { getApi } from '@/store/state';
import { formatLongDate } from '@/ui/dates';
import { SettingsCard, SettingsGroupHead, SettingsLine } from '@/ui/settings-rows';
import { useLoad } from '@/ui/use-load';

/** Describes the agreement in force and, if there is one, its next version. */
function dpaText(dpa: OrgDpa): string {
  const now = dpa.since
    ? translate('s1.legal.dpaValue', { version: dpa.applies_version, date: formatLongDate(dpa.since) })
    : translate('s1.legal.dpaValueNoDate', { version: dpa.applies_version });
  // A next version is mentioned only if it isn't in force yet and its start date is known. With
  // version 1 applying and version 2 dated, the text has two lines, one for each.
  if (dpa.in_force || !dpa.effective_from) return now;
  const next = translate('s1.legal.next', {
    version: dpa.version,
    date: formatLongDate(dpa.effective_from),
  });
  const { changelog } = dpa;
  // Uses || so that an empty note also falls through to the next language: the current one, then
  // English, then German.
  const note = changelog?.[currentLang()] || changelog?.en || changelog?.de || '';
  // Without a note, the line would end in a space.
  return `${now}\n${next} ${note}`.trimEnd();
}

interface OrgLegalSectionProps {
  orgId: string;
  name: string;
  canAdmin: boolean;
}

export function OrgLegalSection({ orgId, name, canAdmin }: OrgLegalSectionProps) {
  const [dpa, setDpa] = useState<OrgDpa | 'loading' | 'failed'>('loading');
  // The key is false for people who aren't administrators, and the check inside keeps the request
  // from being sent for them.
  useLoad(canAdmin && orgId, async (isLatest) => {
    if (!canAdmin) return;
    setDpa('loading');
    const answer = await getApi()!
      .getOrgDpa(orgId)
      .catch(() => 'failed' as const);
    // An answer for an organisation that was left in the meantime must not replace the newer one.
    if (isLatest()) setDpa(answer);
  });

  if (!canAdmin || dpa === 'failed') return null;
  // The subject contains the organisation's name, so it has to be encoded. In "A & B" the
  // ampersand becomes %26. Unencoded, it would end the subject there.
  const askForCopy = ({ signed_copy_email }: OrgDpa) =>
    openUrlExternally(
      `mailto:${signed_copy_email}?subject=${encodeURIComponent(translate('orgset.dpaMailSubject', { org: name }))}`,
    );
  return (
    <>
      <SettingsGroupHead sub={translate('s1.legal.sub')}>{translate('orgset.legal')}</SettingsGroupHead>
      {dpa === 'loading' ? (
        <Skeleton h={112} r={12} />
      ) : (
        <SettingsCard>
          <SettingsLine
            lead="fileText"
            title={translate('s1.legal.dpa')}
            sub={<span className="org-dpa">{dpaText(dpa)}</span>}
            end={
              <Button size="sm" iconEnd="external" onClick={() => openUrlExternally(dpa.url)}>
                {translate('s1.legal.open')}
              </Button>
            }
          />
          <SettingsLine
            lead="mail"
            title={translate('s1.legal.signed')}
            sub={translate('s1.legal.signedSub', { email: dpa.signed_copy_email })}
            end={
              <Button size="sm" onClick={() => askForCopy(dpa)}>
                {translate('s1.legal.ask')}
              </Button>
            }
          />
        </SettingsCard>
      )}
    </>
  );
}
