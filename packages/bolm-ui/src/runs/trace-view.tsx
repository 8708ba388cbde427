/*
 * Draws a run as a panel, as a live status line and as a short account of what started it. The
 * panel and the live line take the clock, language, names and avatars from `TraceContext`, so they
 * draw nothing outside its provider; the account needs only its props. The panel also looks up the
 * follow-up runs in the context and lists their steps below its own. No state is kept here: the
 * length of an open run changes when the context supplies another `now`.
 */
import { type ReactNode, use } from 'react';
import { formatDuration } from '../format';
import { PanelFrame } from '../panel-frame';
import { repeatAnimations } from '../repeat-animations';
import { moodOfPhase, runSentence, sentenceCase } from './sentences';
import { isOpenTrace, type RunTrace, stepCount } from './trace';
import { TraceContext } from './trace-context';
import { TraceStepRow } from './trace-step';
import './trace.css';

function summary(run: RunTrace, now: number, de: boolean): string {
  // Notes don't count: a run with a thought, a tool call and a status line has 2 steps.
  const steps = stepCount(run);
  const words = de ? (steps === 1 ? 'Schritt' : 'Schritte') : steps === 1 ? 'step' : 'steps';
  // An open run has no `endedAt`, so it is measured up to `now` and keeps growing. An ended run
  // keeps its length.
  const length = formatDuration((run.endedAt ?? now) - run.startedAt, de ? 'de' : 'en');
  return steps ? `${steps} ${words} · ${length}` : length;
}

interface RunTraceViewProps {
  run: RunTrace;
  onClose: () => void;
  /** Shows whole thoughts instead of their first lines. */
  expandThoughts?: boolean;
  action?: ReactNode;
  /** Shown above the steps. */
  children?: ReactNode;
  /** Shown below the steps. */
  end?: ReactNode;
}

/** Shows a run, followed by the runs that it passed its work on to. */
export function RunTraceView({ run, onClose, expandThoughts, action, children, end }: RunTraceViewProps) {
  const context = use(TraceContext);
  if (!context) return null;
  const { now, lang, nameOf, avatar, runs } = context;
  // Only direct successors match: if A passed its work to B, and B to C, the panel of A shows B
  // but not C. They appear in the map's insertion order, not sorted by time.
  const next = [...runs.values()].filter((other) => other.parentRunId === run.runId);
  // A failed run gets the error mood whatever its phase says.
  const mood = run.ok ? moodOfPhase(run.phase) : 'error';
  return (
    <PanelFrame
      className="bw-run"
      label={nameOf(run.agentId)}
      title={
        <span className="bw-run-title">
          {action}
          {avatar(run.agentId, mood, 28)}
          <span className="bw-run-name">{nameOf(run.agentId)}</span>
        </span>
      }
      sub={summary(run, now, lang === 'de')}
      onClose={onClose}
    >
      {children}
      <ol className="bw-steps">
        {run.items.map((item) => (
          <TraceStepRow key={item.id} item={item} expandThoughts={expandThoughts} />
        ))}
      </ol>
      {end}
      {next.map((other) => (
        <section key={other.runId} className="bw-run-next" aria-label={nameOf(other.agentId)}>
          <h3>
            {avatar(other.agentId, moodOfPhase(other.phase), 20)}
            <b>{nameOf(other.agentId)}</b>
            <span>{runSentence(other, { language: lang })}</span>
          </h3>
          <ol className="bw-steps">
            {other.items.map((item) => (
              <TraceStepRow key={item.id} item={item} expandThoughts={expandThoughts} />
            ))}
          </ol>
        </section>
      ))}
    </PanelFrame>
  );
}

/** Shows what a run is doing and for how long, with a pulsing dot, until it ends. */
export function RunLive({ run }: { run: RunTrace }) {
  const context = use(TraceContext);
  // The line disappears as soon as `endedAt` is set, so the length below can run from the start to
  // `now`.
  if (!context || !isOpenTrace(run)) return null;
  const { now, lang } = context;
  return (
    <p className="bw-run-live" role="status">
      <i ref={repeatAnimations} aria-hidden="true" />
      {sentenceCase(runSentence(run, { language: lang, form: 'verb' }), lang)} …
      <time aria-hidden="true">{formatDuration(now - run.startedAt, lang)}</time>
    </p>
  );
}

interface RunBriefProps {
  icon: ReactNode;
  meta: string;
  /**
   * If it is missing or empty, the whole paragraph is left out.
   */
  text?: string;
  status?: ReactNode;
  action?: ReactNode;
}

/** Shows what started a run. */
export const RunBrief = ({ icon, meta, text, status, action }: RunBriefProps) => (
  <div className="bw-run-brief">
    <span className="bw-run-brief-icon">{icon}</span>
    <div className="bw-run-brief-words">
      <small>{meta}</small>
      {text && <p>{text}</p>}
      {status && <span className="bw-run-brief-status">{status}</span>}
    </div>
    {action}
  </div>
);
