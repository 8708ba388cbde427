/*
 * Lays out the dialog's numbered steps and the status notes inside them. Neither component keeps
 * state; the caller decides what is done, disabled or failed.
 */
import { Icon } from 'bolm-ui/icon';
import { Spinner } from 'bolm-ui/spinner';
import { StepNumber } from 'bolm-ui/step-number';
import type { ReactNode } from 'react';

interface StepProps {
  n: number;
  title: string;
  aside?: ReactNode;
  done: boolean;
  /** Whether the step is disabled, because an earlier one isn't complete. */
  off?: boolean;
  children: ReactNode;
}

/**
 * `inert` takes the whole section out of reach of clicks and the keyboard, so the children needn't
 * be disabled one by one.
 */
export const Step = ({ n, title, aside, done, off, children }: StepProps) => (
  <section className="mcps-step" aria-label={title} inert={off}>
    <StepNumber n={n} done={done} />
    <div>
      <h4>
        {title}
        {aside && <small> · {aside}</small>}
      </h4>
      {children}
    </div>
  </section>
);

interface NoteLineProps {
  tone: 'ok' | 'err' | 'busy' | 'info';
  children: ReactNode;
  detail?: string;
}

/**
 * Has no `busy` entry, because NoteLine shows a spinner for that tone before it looks here.
 */
const ICONS = { ok: 'check', err: 'alert', info: 'info' } as const;

export const NoteLine = ({ tone, children, detail }: NoteLineProps) => (
  <div className="mcps-note" data-tone={tone} role={tone === 'err' ? 'alert' : 'status'}>
    {tone === 'busy' ? <Spinner size={14} label="" /> : <Icon name={ICONS[tone]} size={14} />}
    <span>
      {children}
      {detail && <code className="bw-error-line">{detail}</code>}
    </span>
  </div>
);
