import { currentStep, isBusyItself, runSentence } from 'bolm-ui/runs/sentences';
import type { RunTrace, RunTraces } from 'bolm-ui/runs/trace';
import type { Lang } from '@/lib/texts/translate';

type NameOf = (agentId: string) => string;

/** What an agent is at, in one line: its step, or else what the run does. */
export function runActivityLine(run: RunTrace, runs: RunTraces, nameOf: NameOf, language: Lang): string {
  const step = currentStep(run);
  return step ? `${step.text}…` : runSentence(run, { language, traces: runs, nameOf });
}

interface ChainLineOptions {
  nameOf: NameOf;
  runs: RunTraces;
  lang: Lang;
  /** Why the agent has not begun, when it stands in a queue. */
  queued?: string | null;
  waitsFor: (name: string) => string;
}

/** How work stands that an agent passed on: the first run, then the newest one still at it. */
export function runChainStatusLine(run: RunTrace, current: RunTrace, options: ChainLineOptions): string {
  const { nameOf, runs, lang, queued, waitsFor } = options;
  const sentence = (of: RunTrace) => runSentence(of, { language: lang, traces: runs, nameOf });
  if (current.runId === run.runId) return queued || runSentence(run, { language: lang, form: 'verb' });
  const name = nameOf(current.agentId);
  return `${isBusyItself(run) ? sentence(run) : waitsFor(name)} · ${name} ${sentence(current)}`;
}
