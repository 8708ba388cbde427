/*
 * Sends the typed text or a sample to the service and draws the parts that come back: those with
 * an original value as chips, the others as plain text. Each answer is stored together with a
 * version number, and rendering compares that number with the current one to decide whether the
 * answer still counts. The box changes no settings, and its sample is built from the custom terms.
 */
import { StatusChip } from 'bolm-ui/badge';
import { Button } from 'bolm-ui/button';
import { TextArea } from 'bolm-ui/text-field';
import { useState, useSyncExternalStore } from 'react';
import { toApiError } from '@/lib/api/api-error';
import type { CustomTerm, PrivacyPreview } from '@/lib/records/pseudonyms';
import { translate } from '@/lib/texts/translate';
import { onPseudoTermsChanged, pseudoTermsVersion } from '@/privacy/term-lists';
import { entityTypeLabel } from '@/rich-text/entity-type-label';
import { getApi } from '@/store/state';
import { ErrorBanner } from '@/ui/error-banner';
import { errorText } from '@/ui/errors';
import { shortcutLabel } from '@/ui/platform';
import { useAttempt } from '@/ui/use-attempt';
import { ReplacedChip } from '../replaced-chip';
import { PrivacyHint } from '../section-head';

function sampleText(terms: readonly CustomTerm[] | null): string {
  // Missing terms are filled with the first one: terms A and B give A, B, A, and a single term is
  // used three times. Without terms, `a` is undefined and the general sample is used.
  const [a, b = a, c = a] = (terms ?? []).map(({ entity_value }) => entity_value);
  return a ? translate('privacy.previewSampleWith', { a, b, c }) : translate('privacy.previewSample');
}

function countText(n: number): string {
  if (n === 0) return translate('privacy.previewNone');
  return n === 1 ? translate('privacy.previewOne') : translate('privacy.previewMany', { n });
}

const describeFailure = (failure: unknown): string =>
  toApiError(failure).isMissing ? translate('privacy.previewMissing') : errorText(failure);

interface PrivacyPreviewBoxProps {
  orgId: string;
  terms: readonly CustomTerm[] | null;
  /** Whether pseudonymisation is on in the saved settings. The service doesn't know unsaved edits. */
  enabled: boolean;
  /**
   * Only decides whether the hint above the field appears. The request doesn't include it.
   */
  autoDetect: boolean;
}

/** Shows how a text of the person's choice reaches the AI model. */
export function PrivacyPreviewBox({ orgId, terms, enabled, autoDetect }: PrivacyPreviewBoxProps) {
  const [typed, setTyped] = useState('');
  const [last, setLast] = useState<{ answer: PrivacyPreview; version: number } | null>(null);
  // Hides the result after a change to the settings or terms, because it no longer shows what is replaced.
  const version = useSyncExternalStore(onPseudoTermsChanged, pseudoTermsVersion);
  const result = last?.version === version ? last.answer : null;
  // The service may report that replacement is off although `enabled` is true. Only an explicit
  // false counts, so without a result `enabled` decides alone.
  const isOff = !enabled || result?.enabled === false;
  const { busy, error, attempt } = useAttempt(describeFailure);
  const sample = sampleText(terms);
  const show = () => {
    // An empty field sends the sample that it shows as its placeholder. Spaces aren't empty, so
    // they don't bring in the sample, and the next check stops them.
    const text = typed || sample;
    if (!text.trim()) return;
    // `version` is the one from the render in which the request started. If the terms change
    // before the answer arrives, the stored number is already out of date and the answer isn't
    // shown.
    attempt(async () => setLast({ answer: await getApi()!.previewPrivacy(orgId, text), version }));
  };
  return (
    <div className="privacy-try">
      {enabled && !autoDetect && <PrivacyHint>{translate('privacy.previewAutoOff')}</PrivacyHint>}
      <TextArea
        aria-label={translate('privacy.preview')}
        rows={3}
        placeholder={sample}
        value={typed}
        onChange={(event) => setTyped(event.target.value)}
        onKeyDown={(event) => {
          // Enter alone still adds a line break. With Cmd or Ctrl it runs the preview, and the
          // default action is prevented so that the text stays as it is.
          if (event.key !== 'Enter' || !(event.metaKey || event.ctrlKey)) return;
          event.preventDefault();
          show();
        }}
      />
      <div className="privacy-try-foot">
        <Button size="sm" loading={busy} onClick={show}>
          {translate('privacy.previewRun')}
        </Button>
        <span className="bw-hint">{shortcutLabel(translate('privacy.previewHint'))}</span>
      </div>
      {error && <ErrorBanner>{error}</ErrorBanner>}
      {result && (
        <div className="privacy-result" data-off={isOff || undefined} aria-live="polite">
          <span className="privacy-hero-who">
            {translate('privacy.previewOut')} · {countText(result.replaced)}
            {isOff && <StatusChip>{translate('privacy.hero.off')}</StatusChip>}
          </span>
          <p>
            {result.parts.map(({ text, original, type }, i) =>
              original ? (
                <ReplacedChip
                  key={`${i} ${text}`}
                  original={original}
                  placeholder={text}
                  type={type ?? 'custom'}
                  typeLabel={entityTypeLabel(type || 'custom')}
                />
              ) : (
                text
              ),
            )}
          </p>
          {isOff && <p className="privacy-quiet">{translate('privacy.previewOffNote')}</p>}
        </div>
      )}
    </div>
  );
}
