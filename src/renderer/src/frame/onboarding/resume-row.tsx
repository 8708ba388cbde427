/*
 * Offers a way back into a paused onboarding and shows how far it has come.
 */
import { Icon } from 'bolm-ui/icon';
import { translate } from '@/lib/texts/translate';
import { changeOnboarding, useOnboardingState } from './onboarding-state';
import { ONBOARDING_PROGRESS_STEPS, onboardingProgress } from './steps';
import './texts';
import './resume-row.css';

/** The row in the sidebar that resumes a paused onboarding. */
export function OnboardingResumeRow() {
  const { key, state, active } = useOnboardingState();
  // Without a stored state there is nothing to resume, and `active` hides the row once the
  // onboarding is done.
  if (!key || !active || !state?.paused) return null;
  // Counts completed steps, unlike the card, which counts the current one too: "module" gives 2 of
  // 4 here and a bar of 50%.
  const done = onboardingProgress(state);
  const total = ONBOARDING_PROGRESS_STEPS.length;
  return (
    <button
      type="button"
      className="d1-obrow"
      data-row
      onClick={() => changeOnboarding(key, { paused: false })}
    >
      <Icon name="sparkle" size={16} />
      <span className="d1-obrow-text">
        {translate('ob.row')} · {translate('ob.rowOf', { n: done, total })}
      </span>
      <span className="d1-obrow-bar" aria-hidden="true">
        <span style={{ width: `${(100 * done) / total}%` }} />
      </span>
    </button>
  );
}
