import { currentStep, isBusyItself, runSentence } from 'bolm-ui/runs/sentences';
import type { RunTrace, RunTraces } from 'bolm-ui/runs/trace';
import type { Lang } from '@/lib/texts/translate';

type NameOf = (agentId: string) => string;

/** Describes in one line what an agent is doing: the current step, or else the general state of the run. */
export function runActivityLine(run: RunTrace, runs: RunTraces, nameOf: NameOf, language: Lang): string {
  const step = currentStep(run);
  return step ? `${step.text}…` : runSentence(run, { language, traces: runs, nameOf });
}

interface ChainLineOptions {
  nameOf: NameOf;
  runs: RunTraces;
  lang: Lang;
  /** If the agent is still queued, the reason for that. */
  queued?: string | null;
  waitsFor: (name: string) => string;
}

/** Describes delegated work in one line: what the first run does, then what the latest active one does. */
export function runChainStatusLine(run: RunTrace, current: RunTrace, options: ChainLineOptions): string {
  const { nameOf, runs, lang, queued, waitsFor } = options;
  const sentence = (of: RunTrace) => runSentence(of, { language: lang, traces: runs, nameOf });
  if (current.runId === run.runId) return queued || runSentence(run, { language: lang, form: 'verb' });
  const name = nameOf(current.agentId);
  return `${isBusyItself(run) ? sentence(run) : waitsFor(name)} · ${name} ${sentence(current)}`;
}
