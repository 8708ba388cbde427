/*
 * Asks three yes-or-no questions, one per step, then shows a summary and saves the setup when the
 * person confirms. The answers are the only input kept here; the plan is computed from them and
 * the saved settings on each render. The summary and `applyPrivacySetup` both use this plan. The
 * result goes to the page through `onApplied`, even after a failure, because some changes may have
 * been saved by then. Only a complete success closes the dialog by itself.
 */
import { Button } from 'bolm-ui/button';
import { Dialog } from 'bolm-ui/dialog';
import { Notice } from 'bolm-ui/notice';
import { showToast } from 'bolm-ui/toast';
import { useEffect, useRef, useState } from 'react';
import { toApiError } from '@/lib/api/api-error';
import type { PrivacyPatch, PrivacySettings } from '@/lib/api/privacy-settings';
import type { CustomTerm } from '@/lib/records/pseudonyms';
import { translate } from '@/lib/texts/translate';
import { forgetPseudoTerms, recheckMarksAfterFailure } from '@/privacy/term-lists';
import { ErrorBanner } from '@/ui/error-banner';
import { errorText } from '@/ui/errors';
import { SegmentedControl } from '@/ui/segmented-control';
import { useAttempt } from '@/ui/use-attempt';
import { privacyConsentRequired } from '../locks';
import { applyPrivacySetup } from './apply';
import { computePrivacySetup, type PrivacySetupAnswers } from './plan';
import { SetupSummary } from './setup-summary';
import './texts';
import './setup-wizard.css';

/**
 * The position is the step number, and each id is the key of its answer in `PrivacySetupAnswers`.
 */
const PRIVACY_WIZARD_QUESTIONS = [
  { id: 'people', text: 'privacy.wizard.q1', hint: 'privacy.wizard.q1Hint' },
  { id: 'sensitive', text: 'privacy.wizard.q2', hint: 'privacy.wizard.q2Hint' },
  { id: 'images', text: 'privacy.wizard.q3', hint: 'privacy.wizard.q3Hint' },
] as const;

/**
 * Fills in for questions without an answer, so that a plan can be computed from the first step on.
 * The button to continue needs an answer, so these three values no longer count once the summary
 * appears.
 */
const PRIVACY_WIZARD_DEFAULTS: PrivacySetupAnswers = {
  people: true,
  sensitive: false,
  images: true,
  terms: [],
};

const wordOf = ({ entity_value }: CustomTerm) => entity_value;

/**
 * A missing legal consent gets its own text, since the general error text wouldn't say what to do.
 */
const setupErrorText = (failure: unknown): string =>
  translate('privacy.wizard.failed', {
    error: toApiError(failure).legalConsentRequired ? translate('privacy.errConsent') : errorText(failure),
  });

interface PrivacySetupWizardProps {
  orgId: string;
  /** The saved settings. The wizard ignores unsaved changes on the page. */
  settings: PrivacySettings;
  /** The organisation's own terms; null while they are unknown. */
  terms: readonly CustomTerm[] | null;
  /**
   * Called with the new settings and terms. If `settings` is null, they must be reloaded, because only some may have
   * been saved.
   */
  onApplied: (settings: PrivacySettings | null, terms: CustomTerm[], decided: PrivacyPatch) => void;
  /**
   * Called when the person closes the dialog, and by the wizard itself after a successful setup.
   */
  onClose: () => void;
}

export function PrivacySetupWizard({ orgId, settings, terms, onApplied, onClose }: PrivacySetupWizardProps) {
  const [step, setStep] = useState(0);
  // Partial, because a question without an answer differs from a "no": it selects neither option
  // and blocks the way to the next step.
  const [answers, setAnswers] = useState<Partial<PrivacySetupAnswers>>({});
  const { busy, error, setError, attempt } = useAttempt(setupErrorText);
  // Undefined after the last question: steps 0 to 2 are questions, and step 3 is the summary.
  const question = PRIVACY_WIZARD_QUESTIONS[step];
  const answer = question && answers[question.id];
  // Unknown terms count as none. A planned term that already exists is then sent again, answered
  // with status 409 and skipped by `applyPrivacySetup`.
  const plan = computePrivacySetup(
    settings,
    { ...PRIVACY_WIZARD_DEFAULTS, ...answers },
    terms?.map(wordOf) ?? [],
  );

  // Moves the focus to the answers. The button that was clicked may be disabled now, and would keep the focus.
  const body = useRef<HTMLDivElement>(null);
  // Runs after the new step has rendered, so the query finds its options and not the previous
  // ones. The first step is left to the dialog, and the summary has no options to focus.
  useEffect(() => {
    if (step > 0) body.current?.querySelector<HTMLElement>('[role=radio][tabindex="0"]')?.focus();
  }, [step]);

  const apply = () =>
    attempt(async () => {
      // A failed step is returned as `failure` and not thrown, so the lines below also run after a
      // partial setup.
      const { failure, ...applied } = await applyPrivacySetup(orgId, plan, settings.legacy);
      // After a failure it isn't certain which settings were saved. The empty object keeps the
      // page from dropping unsaved edits to them.
      onApplied(applied.settings, applied.terms, failure ? {} : plan.decided);
      // Also needed after a failure, because terms created before it exist on the service.
      if (applied.terms.length > 0) forgetPseudoTerms(orgId, applied.terms.map(wordOf));
      if (failure) {
        recheckMarksAfterFailure(orgId, failure);
        // Passes the error to `attempt` and skips the success message and `onClose`, so the
        // summary stays open for another try.
        throw failure;
      }
      showToast({ title: translate('privacy.wizard.done'), tone: 'ok' });
      onClose();
    });
  // Clears the error, which belongs to the attempt just made, but keeps the answers so that they
  // can be changed.
  const back = () => {
    setError('');
    setStep(step - 1);
  };

  // The dialog can't be closed while saving, because `busy ||` skips `onClose`. The consent notice
  // appears only if the plan uses detection, and the error only on the summary, where saving
  // starts.
  return (
    <Dialog
      title={translate('privacy.wizard.title')}
      description={
        question ? translate('privacy.wizard.step', { n: step + 1 }) : translate('privacy.wizard.later')
      }
      onClose={() => busy || onClose()}
      quietFocus
      footer={
        <>
          {step > 0 && (
            <Button variant="ghost" disabled={busy} onClick={back}>
              {translate('privacy.wizard.back')}
            </Button>
          )}
          {question ? (
            <Button variant="primary" disabled={answer === undefined} onClick={() => setStep(step + 1)}>
              {translate('privacy.wizard.next')}
            </Button>
          ) : (
            <Button variant="primary" loading={busy} onClick={apply}>
              {translate('privacy.wizard.apply')}
            </Button>
          )}
        </>
      }
    >
      <div className="setup-wizard" ref={body}>
        {question ? (
          <>
            <div>
              <h3 className="setup-question">{translate(question.text)}</h3>
              <p className="setup-hint">{translate(question.hint)}</p>
            </div>
            <SegmentedControl<string>
              label={translate(question.text)}
              value={answer === undefined ? '' : answer ? 'yes' : 'no'}
              onChange={(value) => setAnswers({ ...answers, [question.id]: value === 'yes' })}
              options={[
                { value: 'yes', label: translate('privacy.wizard.yes') },
                { value: 'no', label: translate('privacy.wizard.no') },
              ]}
            />
          </>
        ) : (
          <>
            <SetupSummary plan={plan} />
            {plan.autoDetect && privacyConsentRequired(settings) && (
              <Notice>{translate('privacy.wizard.consent')}</Notice>
            )}
            <ErrorBanner>{error}</ErrorBanner>
          </>
        )}
      </div>
    </Dialog>
  );
}
