import { Notice } from 'bolm-ui/notice';
import { StepNumber } from 'bolm-ui/step-number';
import { type ReactNode, useEffect, useRef } from 'react';
import { translate } from '@/lib/texts/translate';
import { biometricName, onePasswordErrorKey } from './rules';

interface OnePasswordStepsProps {
  /** How many steps the person has completed. */
  settled: number;
  children: ReactNode;
}

/** A list of steps. The button that completes a step disappears, so the focus then moves to the next step. */
export function OnePasswordSteps({ settled, children }: OnePasswordStepsProps) {
  const list = useRef<HTMLOListElement>(null);
  const before = useRef(settled);
  useEffect(() => {
    const isNew = settled > before.current;
    before.current = settled;
    if (!isNew || list.current?.contains(document.activeElement)) return;
    list.current
      ?.querySelector<HTMLElement>('li:not([data-done]) :is(input, button):not(:disabled)')
      ?.focus();
  }, [settled]);
  return (
    <ol ref={list} className="op-steps">
      {children}
    </ol>
  );
}

interface OnePasswordStepProps {
  n: number;
  title: string;
  hint?: string;
  done?: boolean;
  /** The result of the step, which is shown once it is done. */
  check?: string;
  children?: ReactNode;
}

export const OnePasswordStep = ({ n, title, hint, done, check, children }: OnePasswordStepProps) => (
  <li className="op-step" data-done={done || undefined}>
    <StepNumber n={n} done={done} />
    <div className="op-step-body">
      <h3>{title}</h3>
      {hint && <p>{hint}</p>}
      {done && check && (
        <p className="op-check" role="status">
          {check}
        </p>
      )}
      {children}
    </div>
  </li>
);

export const OnePasswordErrorNotice = ({ code }: { code: string | null }) =>
  code && (
    <Notice tone="error" role="alert">
      {translate(onePasswordErrorKey(code), { unlock: biometricName() })}
    </Notice>
  );

export const GoodToKnowNote = ({ way }: { way: 'desktop' | 'token' }) => (
  <p className="op-honest">
    <b>{translate('op.honest.title')}.</b> {translate(`op.honest.${way}`, { unlock: biometricName() })}
  </p>
);
