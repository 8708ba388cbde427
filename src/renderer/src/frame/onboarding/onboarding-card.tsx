/*
 * Shows the current onboarding step, with the controls to go back and to close. The steps don't
 * call each other: they write to the stored state through `changeOnboarding`, whose event makes
 * `useOnboardingState` read again, and the card then picks the component for the new step. Before
 * the agent steps, a person without an organisation answers `OrgStep`. Closing the card or moving
 * elsewhere sets `paused` and keeps the step.
 */
import { critterColors } from 'bolm-ui/critter/look';
import { IconButton } from 'bolm-ui/icon-button';
import { type ComponentType, type CSSProperties, useEffect, useLayoutEffect, useRef } from 'react';
import { translate } from '@/lib/texts/translate';
import { isAutoFocusPrevented } from '@/store/place/focus';
import { counters, subscribeStore, useStore } from '@/store/state';
import { CatStep } from './cat-step';
import { FirstStep } from './first-step';
import { ModuleStep } from './module-step';
import { changeOnboarding, isOnboardingOpen, useOnboardingState } from './onboarding-state';
import { OrgStep } from './org-step';
import type { AgentStepProps } from './step-frame';
import {
  colorIndexOf,
  FIRST_STATE,
  ONBOARDING_PROGRESS_STEPS,
  onboardingProgress,
  previousOnboardingStep,
} from './steps';
import { TaskStep } from './task-step';
import './texts';
import './onboarding.css';

/**
 * "first" has no entry, because `Card` falls back to `FirstStep` for every step that isn't listed
 * here.
 */
const STEPS: Record<string, ComponentType<AgentStepProps>> = {
  task: TaskStep,
  cat: CatStep,
  module: ModuleStep,
};

/** Pauses the onboarding when the person opens another place, because its card would cover that place. */
function usePauseOnLeaving(key: string): void {
  useEffect(() => {
    // Navigation is noticed by comparison with this value: if it is 5 here, store changes that
    // leave it at 5 are ignored, and a change to 6 pauses.
    const here = counters.navSeq;
    return subscribeStore(() => {
      if (counters.navSeq !== here && isOnboardingOpen()) changeOnboarding(key, { paused: true });
    });
  }, [key]);
}

function Card({ storageKey }: { storageKey: string }) {
  // Nothing is stored until the first change, so a missing state means the first step.
  const state = useOnboardingState().state ?? FIRST_STATE;
  const alone = useStore((app) => app.orgs.length === 0 && app.contextOrgId === null);
  usePauseOnLeaving(storageKey);
  const card = useRef<HTMLElement>(null);
  // Each step focuses its first field. If the person was writing in a place that disappeared, the first one must not.
  useLayoutEffect(() => {
    // Layout effects of children run before those of their parent, so `StepFrame` has already set
    // the focus and this takes it back. The effect runs once per card, so later steps keep their
    // focus.
    if (isAutoFocusPrevented()) card.current?.querySelector<HTMLElement>(':focus')?.blur();
  }, []);
  const asksForWhom = alone && !state.orgDone;
  const Step = STEPS[state.step] ?? FirstStep;

  const before = previousOnboardingStep(state);
  // The first step has no predecessor. Going back from it clears `orgDone`, which brings `OrgStep`
  // back for a person who is alone.
  const back = () => changeOnboarding(storageKey, before ? { step: before } : { orgDone: undefined });
  const total = ONBOARDING_PROGRESS_STEPS.length;
  // Progress counts completed steps, so the current one is one more: "module" gives 2 and shows as
  // 3 of 4. The limit keeps "done" at 4 of 4.
  const count = translate('ob.stepOf', { n: Math.min(onboardingProgress(state) + 1, total), total });
  return (
    <main
      ref={card}
      className="d1-ob bw-scroll"
      style={{ '--ob-accent': critterColors[colorIndexOf(state)] } as CSSProperties}
    >
      <div className="ob-card">
        <IconButton
          icon="x"
          className="ob-close"
          label={translate('ob.later')}
          onClick={() => changeOnboarding(storageKey, { paused: true })}
        />
        {asksForWhom ? (
          <OrgStep storageKey={storageKey} />
        ) : (
          <Step
            key={state.step}
            storageKey={storageKey}
            state={state}
            frame={{ count, onBack: before || alone ? back : undefined }}
          />
        )}
      </div>
    </main>
  );
}

/** Guides the person to the first agent of a context. Shown in place of the main view. */
export function OnboardingCard() {
  // The key is null without a profile, and then nothing is shown. As React key it mounts a new
  // card for each context, so the navigation counter and the first focus start afresh.
  const { key } = useOnboardingState();
  return key && <Card key={key} storageKey={key} />;
}
