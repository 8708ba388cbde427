import { runSentence } from 'bolm-ui/runs/sentences';
import { isOpenTrace, type RunTrace, type RunTraces } from 'bolm-ui/runs/trace';
import { type Lang, translate } from '@/lib/texts/translate';
import { queuedText } from '@/runs/queued-text';
import { traceLastActivity } from '@/runs/traces';
import { runChainStatusLine } from '@/ui/run-lines';
import { coordLine, isHeldUp, type SituationAgent } from './coordination';

export interface ActivityPlace {
  channelId: string;
  threadRootId: string | null;
  /** The agent, if the place is a direct message with one. */
  dmAgentId: string | null;
}

export interface ActivityView {
  runs: RunTraces;
  /** The agents that aren't done yet in an agreement about who answers, the most important first. */
  coordination: readonly SituationAgent[];
  nameOf: (agentId: string) => string;
  /** Returns why an agent's next run has to wait, if it does. */
  queuedOf: (agentId: string) => unknown;
  language: Lang;
}

export const FAILED_RUN_LINGER_MS = 2500;
const MOST_GROUPS = 4;
const MOST_PARENTS = 8;

export function isRunInPlace(run: RunTrace, { channelId, dmAgentId, threadRootId }: ActivityPlace): boolean {
  if ((run.threadRootId || null) !== threadRootId) return false;
  if (run.channelId) return run.channelId === channelId;
  const posted = run.info?.posted ?? [];
  if (posted.length > 0) return posted.some((place) => place.channel_id === channelId);
  return dmAgentId !== null && run.agentId === dmAgentId;
}

interface RunGroup {
  /** The run that started the group's other runs, directly or through others. */
  root: RunTrace;
  lead: RunTrace;
  live: RunTrace[];
  newest: RunTrace;
  latest: number;
}

const newestOf = (runs: readonly RunTrace[]): RunTrace =>
  runs.reduce((best, run) => (traceLastActivity(run) > traceLastActivity(best) ? run : best));

/**
 * Groups runs that handed work to each other. The group of the most important agent in `coordination` is the first. The
 * others are sorted by their latest activity, newest first.
 */
export function runGroups(
  { runs, coordination }: Pick<ActivityView, 'runs' | 'coordination'>,
  place: ActivityPlace,
  now: number,
): RunGroup[] {
  const families = new Map<RunTrace, RunTrace[]>();
  for (const run of runs.values()) {
    if (!isRunInPlace(run, place)) continue;
    let root = run;
    for (let n = 0; n < MOST_PARENTS; n += 1) {
      const parent = runs.get(root.parentRunId ?? '');
      if (!parent || !isRunInPlace(parent, place)) break;
      root = parent;
    }
    families.set(root, [...(families.get(root) ?? []), run]);
  }
  const groups = [...families].flatMap(([root, members]): RunGroup[] => {
    const live = members.filter(isOpenTrace);
    const lead = isOpenTrace(root) || live.length === 0 ? root : newestOf(live);
    const latest = Math.max(...members.map(traceLastActivity));
    const lingers =
      (lead.stopped || !lead.ok) &&
      now - (lead.endedAt ?? 0) < FAILED_RUN_LINGER_MS &&
      now - latest < FAILED_RUN_LINGER_MS;
    if (!isOpenTrace(lead) && !lingers) return [];
    return [{ root, lead, live, latest, newest: live.length > 0 ? newestOf(live) : lead }];
  });
  groups.sort((a, b) => b.latest - a.latest);
  const first = coordination
    .map((entry) => groups.find((group) => group.lead.agentId === entry.agent_id))
    .find(Boolean);
  return first ? [first, ...groups.filter((group) => group !== first)] : groups;
}

const waitsFor = (name: string) => translate('run.waitsFor', { name });

type Said = Pick<ActivityLine, 'sentence' | 'detail'>;

const runWords = (run: RunTrace, { language, runs, nameOf }: ActivityView): Said => ({
  sentence: runSentence(run, { language }),
  detail: runSentence(run, { language, form: 'children', traces: runs, nameOf }),
});

function leadWords({ lead, newest }: RunGroup, view: ActivityView): Said {
  const { runs, coordination, nameOf, queuedOf, language } = view;
  if (!isOpenTrace(lead)) return { sentence: translate(lead.stopped ? 'stop.stopped' : 'run.failedShort') };
  const part = coordination.find((entry) => entry.agent_id === lead.agentId);
  const others = coordination.filter((entry) => entry !== part);
  if (part && (isHeldUp(part) || others.length > 0)) {
    const own = isHeldUp(part)
      ? coordLine(part, nameOf, false)
      : runSentence(lead, { language, form: 'verb' });
    return { sentence: [own, ...others.map((entry) => coordLine(entry, nameOf))].join(' · ') };
  }
  if (newest.agentId !== lead.agentId) return { sentence: waitsFor(nameOf(newest.agentId)) };
  const queued = queuedOf(lead.agentId);
  if (newest === lead && !queued) return runWords(lead, view);
  const sentence = runChainStatusLine(lead, newest, {
    nameOf,
    runs,
    lang: language,
    queued: queued ? queuedText(queued) : null,
    waitsFor,
  });
  return { sentence };
}

export interface ActivityLine {
  run: RunTrace;
  sentence: string;
  /** Like `sentence`, but with the runs that work for this one. Shown in place of `sentence` while the agent works. */
  detail?: string;
  /** The number of further open runs in the same group. */
  tasks: number;
  /** True for another agent's run, for which the run on the line above waits. */
  other?: boolean;
}

export function activityLines(groups: readonly RunGroup[], view: ActivityView): ActivityLine[] {
  const { coordination, nameOf, language } = view;
  return groups.slice(0, MOST_GROUPS).flatMap((group, index): ActivityLine[] => {
    const { live, newest, root, lead } = group;
    const base = index === 0 ? lead : (live[0] ?? root);
    const waits = coordination.some((entry) => entry.agent_id === base.agentId && entry.state === 'waiting');
    const other = isOpenTrace(newest) && newest !== base && newest.agentId !== base.agentId ? newest : null;
    const said = (): Said => {
      if (index === 0) return leadWords(group, view);
      if (other) return { sentence: waitsFor(nameOf(other.agentId)) };
      return runWords(waits ? { ...newest, phase: 'waiting' } : newest, view);
    };
    const line: ActivityLine = {
      run: (waits || other) && isOpenTrace(base) ? { ...base, phase: 'waiting' } : base,
      ...said(),
      tasks: live.filter((member) => member !== base && member !== other).length,
    };
    if (!other) return [line];
    return [line, { run: other, sentence: runSentence(other, { language }), tasks: 0, other: true }];
  });
}

/** Returns whole seconds below a minute, else minutes and seconds. */
export function elapsedText(startedAt: number, now: number): string {
  const seconds = Math.max(0, Math.floor((now - startedAt) / 1000));
  if (seconds < 60) return `${seconds} s`;
  return `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`;
}
