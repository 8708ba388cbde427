/*
 * Works out which runs to show below a conversation and what to say about them. `runGroups` picks
 * the runs of the place, joins those that handed work to each other and puts the groups in order;
 * `activityLines` then turns the first groups into lines. That order matters, because the first
 * group gets a fuller sentence that includes the agents' coordination. All functions are pure: the
 * time and the wording are passed in, and the runs are never changed.
 */
import { translate } from '@/lib/texts/translate';
import { coordLine, isHeldUp, queuedText, type SituationAgent } from './coordination';

/** What the activity lines need of a run. */
export interface ActivityRun {
  runId: string;
  agentId: string;
  channelId: string | null;
  threadRootId: string | null;
  startedAt: number | null;
  /** Missing while the run goes on. */
  endedAt?: number | null;
  ok?: boolean;
  stopped?: boolean;
  phase: string;
  parentRunId?: string | null;
  info?: { posted?: readonly { channel_id?: string | null }[] } | null;
}

export type ActivityRuns<Run extends ActivityRun> = ReadonlyMap<string, Run>;

export interface ActivityPlace {
  channelId: string;
  threadRootId: string | null;
  /** The agent of a direct message. */
  dmAgentId: string | null;
}

/** How runs are put into words; the kit's part. */
export interface RunWords<Run> {
  sentence: (run: Run, form?: 'verb' | 'children') => string;
  lastActivity: (run: Run) => number;
  nameOf: (agentId: string) => string;
  /** Why an agent's next run has to wait, if it does. */
  queuedOf: (agentId: string) => unknown;
}

/**
 * A failed run stays visible for this many milliseconds, so the caller has to compute the groups
 * again later for it to disappear.
 */
export const FAILED_RUN_LINGER_MS = 2500;
const MOST_GROUPS = 4;
/**
 * Limits the climb to the root, which also ends it if runs name each other as parents.
 */
const MOST_PARENTS = 8;

/**
 * The loose comparison treats null like undefined: both mean that the run goes on.
 */
export const isOpenRun = (run: Pick<ActivityRun, 'endedAt'>): boolean => run.endedAt == null;

export function isRunInPlace(
  run: ActivityRun,
  { channelId, dmAgentId, threadRootId }: ActivityPlace,
): boolean {
  // A missing or empty thread id counts as null, the value that stands for the conversation
  // itself.
  if ((run.threadRootId || null) !== threadRootId) return false;
  // The sources are tried from the surest to the weakest: the run's own channel, then the places
  // it posted to, then the agent of the direct message. A run with a channel is never matched by
  // its posts.
  if (run.channelId) return run.channelId === channelId;
  const posted = run.info?.posted ?? [];
  if (posted.length > 0) return posted.some((place) => place.channel_id === channelId);
  return dmAgentId !== null && run.agentId === dmAgentId;
}

export interface RunGroup<Run> {
  /** The run that the others came from. */
  root: Run;
  /**
   * The run that speaks for the group: the root while it is open, or when nothing is open any
   * more, else the newest open run.
   */
  lead: Run;
  live: Run[];
  newest: Run;
  latest: number;
}

/**
 * On a tie the earlier run stays. `reduce` has no start value, so the list must not be empty;
 * callers check that.
 */
const newestOf = <Run>(runs: readonly Run[], words: RunWords<Run>): Run =>
  runs.reduce((best, run) => (words.lastActivity(run) > words.lastActivity(best) ? run : best));

/** Runs that handed work to each other stand together; the busiest group comes first. */
export function runGroups<Run extends ActivityRun>(
  runs: ActivityRuns<Run>,
  place: ActivityPlace,
  coordination: readonly SituationAgent[],
  now: number,
  words: RunWords<Run>,
): RunGroup<Run>[] {
  // Maps each root to its runs, including itself. If A started B and B started C, all three end up
  // under A.
  const families = new Map<Run, Run[]>();
  for (const run of runs.values()) {
    if (!isRunInPlace(run, place)) continue;
    let root = run;
    for (let n = 0; n < MOST_PARENTS; n += 1) {
      const parent = runs.get(root.parentRunId ?? '');
      // A parent from another place isn't followed, so a run started from elsewhere becomes a root
      // here.
      if (!parent || !isRunInPlace(parent, place)) break;
      root = parent;
    }
    families.set(root, [...(families.get(root) ?? []), run]);
  }
  const groups = [...families].flatMap(([root, members]): RunGroup<Run>[] => {
    const live = members.filter(isOpenRun);
    const latest = Math.max(...members.map(words.lastActivity));
    const lead = isOpenRun(root) || live.length === 0 ? root : newestOf(live, words);
    // Both the end and the group's latest activity must be recent. A lead that failed 1 second ago
    // stays, one that failed 3 seconds ago goes. Only an explicit `false` counts as a failure, so
    // a run that ended well disappears at once.
    const justFailed =
      lead.ok === false &&
      now - (lead.endedAt ?? 0) < FAILED_RUN_LINGER_MS &&
      now - latest < FAILED_RUN_LINGER_MS;
    if (!isOpenRun(lead) && !justFailed) return [];
    return [{ root, lead, live, latest, newest: live.length > 0 ? newestOf(live, words) : lead }];
  });
  groups.sort((a, b) => b.latest - a.latest);
  // Takes the first agent in `coordination` that leads a group and moves that group to the top,
  // even if another one was active later. The others keep their order.
  const first = coordination
    .map((entry) => groups.find((group) => group.lead.agentId === entry.agent_id))
    .find(Boolean);
  return first ? [first, ...groups.filter((group) => group !== first)] : groups;
}

function leadSentence<Run extends ActivityRun>(
  { lead, newest }: RunGroup<Run>,
  coordination: readonly SituationAgent[],
  words: RunWords<Run>,
): string {
  // The cases go from strongest to weakest: an ended run, an agreement between agents, another
  // agent's newer run, a newer run of the same agent, and last a queue or the plain sentence.
  if (!isOpenRun(lead)) return translate(lead.stopped ? 'stop.stopped' : 'run.failedShort');
  const part = coordination.find((entry) => entry.agent_id === lead.agentId);
  if (part) {
    const line = isHeldUp(part) ? coordLine(part, words.nameOf, false) : words.sentence(lead, 'verb');
    const others = coordination.filter((entry) => entry !== part);
    return [line, ...others.map((entry) => coordLine(entry, words.nameOf))].join(' · ');
  }
  if (newest.agentId !== lead.agentId) {
    return translate('run.waitsFor', { name: words.nameOf(newest.agentId) });
  }
  if (newest !== lead) {
    const own =
      lead.phase === 'waiting'
        ? translate('run.waitsFor', { name: words.nameOf(newest.agentId) })
        : words.sentence(lead);
    return `${own} · ${words.nameOf(newest.agentId)} ${words.sentence(newest)}`;
  }
  const queued = words.queuedOf(lead.agentId);
  return queued ? queuedText(queued) : words.sentence(lead, 'verb');
}

export interface ActivityLine<Run> {
  run: Run;
  sentence: string;
  /** Further runs under way for it. */
  tasks: number;
  detail?: string;
  /** Another agent's run, for which the line above waits. */
  other?: boolean;
}

export function activityLines<Run extends ActivityRun>(
  groups: readonly RunGroup<Run>[],
  coordination: readonly SituationAgent[],
  words: RunWords<Run>,
): ActivityLine<Run>[] {
  // Each group yields one or two lines, so four groups give at most eight.
  return groups.slice(0, MOST_GROUPS).flatMap((group, index) => {
    const { live, newest, root, lead } = group;
    // In later groups the first open run in the order of the run map stands in the line, not
    // necessarily the lead.
    const base = index === 0 ? lead : (live[0] ?? root);
    const waits = coordination.some((entry) => entry.agent_id === base.agentId && entry.state === 'waiting');
    // The phase is changed on a copy, because the run belongs to the caller. Comparisons below
    // therefore use `base`; the copy would equal no member of the group.
    const run = waits && isOpenRun(base) ? { ...base, phase: 'waiting' } : base;
    // A second line is needed only if the newest open run belongs to a different agent.
    const other = isOpenRun(newest) && newest !== base && newest.agentId !== base.agentId ? newest : null;
    const sentence = () => {
      if (index === 0) return leadSentence(group, coordination, words);
      return other
        ? translate('run.waitsFor', { name: words.nameOf(other.agentId) })
        : words.sentence(newest);
    };
    // `tasks` leaves out the runs that have a line of their own. With three open runs, one as
    // `base` and one as `other`, it is 1.
    const line: ActivityLine<Run> = {
      run,
      sentence: sentence(),
      tasks: live.filter((member) => member !== base && member !== other).length,
    };
    if (!other) return [{ ...line, detail: words.sentence(newest, 'children') }];
    return [line, { run: other, sentence: words.sentence(other), tasks: 0, other: true }];
  });
}

/** Whole seconds below a minute, else minutes and seconds. */
export function elapsedText(startedAt: number, now: number): string {
  // A start slightly in the future, as with differing clocks, counts as 0. 59,999 ms gives `59 s`,
  // 125,000 ms gives `2:05`, and an hour gives `60:00`.
  const seconds = Math.max(0, Math.floor((now - startedAt) / 1000));
  if (seconds < 60) return `${seconds} s`;
  return `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`;
}
