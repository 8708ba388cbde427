/*
 * Shows the guided tour as a card beside the part of the workspace that the current step explains.
 * ProductTour takes the plan and position from useTour and passes one step to StepCard. There
 * useTarget keeps measuring where the step's target is, so the card follows when the layout moves.
 * Going past the last step ends the tour and puts the focus in the composer.
 */
import { CoachMark } from 'bolm-ui/coach-mark';
import { useEffect, useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { AgentAvatar } from '@/ui/agent-avatar';
import { focusComposer } from '@/ui/focus-composer';
import { isMacPlatform, shortcutLabel } from '@/ui/platform';
import {
  overlayOpen,
  stepBody,
  stepTitle,
  TOUR_SIDES,
  type TourStep,
  type TourTarget,
  visibleTourTarget,
} from './tour-steps';
import { useTour } from './use-tour';
import './texts';

const COMPOSER = '[data-tour=composer]';

const hasMicrophone = () => document.querySelector(`${COMPOSER} .voice-action[data-mode=mic]`) !== null;

/** Adapts a text to this platform, because the tour's texts name the keys of a Mac. */
const withOwnKeys = (text: string) =>
  isMacPlatform() ? text : shortcutLabel(text.replace('⌃⌘', 'Ctrl+Alt+'));

/**
 * Whole pixels keep tiny shifts from counting as a change: 10.2 and 10.4 both become 10.
 */
const numbers = ({ x, y, width, height }: DOMRect) => [x, y, width, height].map(Math.round);

interface Seen {
  target: TourTarget | null;
  microphone: boolean;
  /** A dialog or menu is open. The tour is hidden until it closes. */
  covered: boolean;
}

/** Measures the step's target in every frame, but renders the card again only if something has changed. */
function useTarget(step: TourStep) {
  // Used for the first render only, until the effect has measured.
  const [seen, setSeen] = useState<Seen>({ target: null, microphone: true, covered: false });
  useEffect(() => {
    let frame = 0;
    let last = '';
    const measure = () => {
      const target = visibleTourTarget(step);
      const microphone = hasMicrophone();
      const covered = overlayOpen();
      // Joins everything the card depends on into one text, because the measured objects can't be
      // compared by identity. Without a target it reads, for example, "true false null".
      const now = `${microphone} ${covered} ${target && [target.box, ...target.spots].map(numbers)}`;
      if (now !== last) setSeen({ target, microphone, covered });
      last = now;
      // Keeps the id of the latest request, so the cleanup cancels the one still pending and the
      // loop stops.
      frame = requestAnimationFrame(measure);
    };
    measure();
    return () => cancelAnimationFrame(frame);
  }, [step]);
  return seen;
}

interface StepCardProps {
  step: TourStep;
  index: number;
  total: number;
  onNext: () => void;
  onBack: () => void;
  onSkip: () => void;
}

function StepCard({ step, index, total, ...moves }: StepCardProps) {
  const { target, microphone, covered } = useTarget(step);
  // Hides only the card. The hook above goes on measuring, which is how the card comes back once
  // the dialog or menu closes.
  if (covered) return null;
  return (
    <CoachMark
      {...moves}
      target={target?.box ?? null}
      spots={target?.spots}
      art={<AgentAvatar brand size={44} pulse={index + 1} />}
      title={translate(stepTitle(step))}
      index={index}
      total={total}
      side={TOUR_SIDES[step]}
      labels={{
        next: translate('tour.next'),
        back: translate('tour.back'),
        skip: translate('tour.skip'),
        done: translate('tour.finishWrite.done'),
        step: translate('tour.step', { n: index + 1, total }),
        dialog: translate('tour.dialog'),
      }}
    >
      <p>{withOwnKeys(translate(stepBody(step, microphone)))}</p>
    </CoachMark>
  );
}

/** The tour of the workspace. It starts by itself only once for each person. */
export function ProductTour() {
  const { tour, move, end } = useTour();
  // Undefined if the index lies outside the plan, in which case nothing is shown.
  const step = tour?.plan[tour.index];
  if (!tour || !step) return null;
  return (
    <StepCard
      step={step}
      index={tour.index}
      total={tour.plan.length}
      onNext={() => {
        // A falsy result means that there was no further step. Skipping also ends the tour but
        // leaves the focus alone.
        if (move(1)) return;
        end();
        focusComposer();
      }}
      onBack={() => move(-1)}
      onSkip={end}
    />
  );
}
