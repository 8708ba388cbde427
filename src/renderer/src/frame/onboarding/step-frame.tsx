import { Button } from 'bolm-ui/button';
import { type FormEvent, type KeyboardEvent, type ReactNode, useLayoutEffect, useRef } from 'react';
import { translate } from '@/lib/texts/translate';
import type { OnboardingState } from './steps';

interface StepProps {
  title: ReactNode;
  lead: ReactNode;
  /** The step's number, shown above the title. */
  count?: ReactNode;
  children: ReactNode;
  primary: ReactNode;
  onPrimary: () => void;
  disabled?: boolean;
  busy?: boolean;
  /** Another button beside the primary one. */
  secondary?: ReactNode;
  onBack?: () => void;
}

export interface AgentStepProps {
  storageKey: string;
  state: OnboardingState;
  frame: Pick<StepProps, 'count' | 'onBack'>;
}

/** The elements that get the first focus. Without any, the title gets it, so that a second Enter does nothing. */
const FIELDS = ['input:not([type=radio])', '[role=radio][tabindex="0"]'];

/** The frame of an onboarding step, which is confirmed by its button or by Enter. */
export function StepFrame(props: StepProps) {
  const { title, lead, count, children, primary, onPrimary, disabled, busy, secondary, onBack } = props;
  const body = useRef<HTMLDivElement>(null);
  const heading = useRef<HTMLHeadingElement>(null);
  useLayoutEffect(() => {
    const [first] = FIELDS.flatMap((field) => body.current?.querySelector<HTMLElement>(field) ?? []);
    (first ?? heading.current)?.focus({ preventScroll: true });
  }, []);
  const submit = (event: FormEvent) => {
    event.preventDefault();
    if (!disabled && !busy) onPrimary();
  };
  const goOnByKey = (event: KeyboardEvent<HTMLFormElement>) => {
    const onChosen = (event.target as HTMLElement).matches('.ob-choices [aria-checked=true]');
    if (event.key !== 'Enter' || event.repeat || !onChosen) return;
    event.preventDefault();
    event.currentTarget.requestSubmit();
  };
  return (
    <form className="ob-step" onSubmit={submit} onKeyDown={goOnByKey}>
      <header>
        {count && <p className="ob-count">{count}</p>}
        <h1 ref={heading} tabIndex={-1}>
          {title}
        </h1>
        <p className="ob-lead">{lead}</p>
      </header>
      <div ref={body} className="ob-body">
        {children}
      </div>
      <footer>
        {onBack && (
          <Button variant="ghost" disabled={busy} onClick={onBack}>
            {translate('ob.back')}
          </Button>
        )}
        <span />
        {secondary}
        <Button type="submit" variant="primary" disabled={disabled} loading={busy}>
          {primary}
        </Button>
      </footer>
    </form>
  );
}
