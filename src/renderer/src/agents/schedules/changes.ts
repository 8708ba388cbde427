import { ApiError, throwUnlessGone } from '@/lib/api/api-error';
import type { AgentTrigger } from '@/lib/records/agents';
import { getApi } from '@/store/state';
import { rebaseEdits } from '@/ui/save/patch-form';
import {
  isAgentSchedule,
  listSchedules,
  type ScheduleTrigger,
  saveScheduleTriggers,
  splitSchedules,
  triggerConfig,
} from './triggers';

let last: Promise<unknown> = Promise.resolve();

/**
 * Changes the service's latest list of the person's schedules, since another window or device may have changed it.
 * Changes run one after another. Otherwise, the second one would overwrite the first.
 */
function changeMine(
  agentId: string,
  change: (mine: ScheduleTrigger[]) => ScheduleTrigger[],
): Promise<unknown> {
  // The person may switch to another organisation while the change waits.
  const org = getApi()!.bolmOrg;
  const write = async () => {
    const { triggers } = await getApi()!.getAgent(agentId, org);
    return saveScheduleTriggers(agentId, change(splitSchedules(triggers).mine), org);
  };
  const written = last.then(write);
  last = written.catch(() => {});
  return written;
}

const contentOf = (schedule: AgentTrigger) => JSON.stringify(triggerConfig(schedule));

/**
 * Returns the index of a schedule in `list`, or -1. Ids change with every save, so it is also found by its content. If
 * it was changed elsewhere since `shown` was loaded, it is the new entry with the same task, or with the same place and
 * times.
 */
export function placeOf(
  schedule: ScheduleTrigger,
  list: readonly AgentTrigger[],
  shown?: readonly AgentTrigger[],
): number {
  const known = schedule.id ? list.findIndex(({ id }) => id === schedule.id) : -1;
  if (known >= 0) return known;
  const same = list.findIndex((each) => contentOf(each) === contentOf(schedule));
  if (same >= 0 || !shown) return same;
  const contentsBefore = listSchedules(shown).map((each) => contentOf(each.schedule));
  const place = contentsBefore.indexOf(contentOf(schedule));
  const { prompt, cron } = triggerConfig(schedule);
  const isNew = (each: AgentTrigger) => !contentsBefore.includes(contentOf(each));
  const moved = list.findIndex((each) => isNew(each) && triggerConfig(each).prompt === prompt);
  if (moved >= 0) return moved;
  const there = list[place];
  return there && isNew(there) && triggerConfig(there).cron === cron ? place : -1;
}

/** Returns what the person can change about a schedule. Its times and their time zone count as one value. */
function partsOf(schedule: ScheduleTrigger) {
  const { cron, timezone, prompt } = triggerConfig(schedule);
  return { times: { cron, timezone }, prompt, is_active: schedule.is_active };
}

/** Returns the index of the schedule to replace by `next`. A save whose response got lost may have stored `next`. */
const placeOfChanged = (
  old: ScheduleTrigger,
  next: ScheduleTrigger,
  mine: readonly ScheduleTrigger[],
  shown: readonly AgentTrigger[],
): number =>
  [placeOf(old, mine), placeOf(next, mine), placeOf(old, mine, shown)].find((place) => place >= 0) ?? -1;

/** Loads the latest version of the schedule that `next` is about to replace; undefined if it was deleted. */
export async function newestSchedule(
  agentId: string,
  old: ScheduleTrigger,
  next: ScheduleTrigger,
  shown: readonly AgentTrigger[],
): Promise<ScheduleTrigger | undefined> {
  const { triggers } = await getApi()!.getAgent(agentId);
  const { mine, agent } = splitSchedules(triggers);
  if (!isAgentSchedule(old)) return mine[placeOfChanged(old, next, mine, shown)];
  return agent.find(({ id }) => id === old.id) ?? mine[placeOf(next, mine)];
}

/** Switches a schedule on or off. `shown` is the list that the person saw. */
export async function switchSchedule(
  agentId: string,
  schedule: ScheduleTrigger,
  on: boolean,
  shown: readonly AgentTrigger[],
): Promise<void> {
  if (isAgentSchedule(schedule) && schedule.id) {
    await getApi()!.updateAgentTrigger(agentId, schedule.id, { is_active: on });
    return;
  }
  await changeMine(agentId, (mine) => {
    const at = placeOf(schedule, mine, shown);
    const now = mine[at];
    if (!now) throw new ApiError(404, 'removed meanwhile');
    return mine.with(at, { ...now, is_active: on });
  });
}

/** Changes a schedule that the agent created itself. Returns false if it was deleted. */
async function saveByAgent(
  agentId: string,
  next: ScheduleTrigger,
  old: ScheduleTrigger,
  shown: readonly AgentTrigger[],
): Promise<boolean> {
  const now = await newestSchedule(agentId, old, next, shown);
  if (!now?.id || !isAgentSchedule(now)) return false;
  const { times, ...rest } = rebaseEdits(partsOf(old), partsOf(next), partsOf(now));
  // Send all fields: the service may replace the whole schedule with them.
  await getApi()!.updateAgentTrigger(agentId, now.id, { ...times, ...rest });
  return true;
}

/**
 * Saves a new schedule, or the person's changes to an existing one. If that was deleted in the meantime, it is created
 * again as the person's own: the page has already warned them.
 */
export async function saveSchedule(
  agentId: string,
  next: ScheduleTrigger,
  old: ScheduleTrigger | undefined,
  shown: readonly AgentTrigger[],
): Promise<void> {
  if (old && isAgentSchedule(old)) {
    if (!(await saveByAgent(agentId, next, old, shown))) await saveSchedule(agentId, next, undefined, shown);
    return;
  }
  await changeMine(agentId, (mine) => {
    const at = old ? placeOfChanged(old, next, mine, shown) : placeOf(next, mine);
    const now = mine[at];
    if (!now) return [...mine, next];
    const { times, prompt, is_active } = old
      ? rebaseEdits(partsOf(old), partsOf(next), partsOf(now))
      : partsOf(next);
    return mine.with(at, { ...now, config: { ...now.config, ...times, prompt }, is_active });
  });
}

/** Deletes a schedule. Returns a function that restores it, except for the agent's own, which can't be restored. */
export async function removeSchedule(
  agentId: string,
  schedule: ScheduleTrigger,
  shown: readonly AgentTrigger[],
): Promise<(() => Promise<unknown>) | undefined> {
  if (isAgentSchedule(schedule) && schedule.id) {
    await getApi()!.deleteAgentTrigger(agentId, schedule.id).catch(throwUnlessGone);
    return undefined;
  }
  let at = -1;
  let gone = schedule;
  await changeMine(agentId, (mine) => {
    at = placeOf(schedule, mine, shown);
    gone = mine[at] ?? schedule;
    return mine.filter((_, index) => index !== at);
  });
  // Don't restore it twice: an earlier attempt whose response got lost may have done so.
  return () =>
    changeMine(agentId, (mine) =>
      placeOf(gone, mine) < 0 ? mine.toSpliced(at < 0 ? mine.length : at, 0, gone) : mine,
    );
}
