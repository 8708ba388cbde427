import { ApiError, orGone } from '@/lib/api/api-error';
import type { AgentTrigger } from '@/lib/records/agents';
import { getApi } from '@/store/state';
import { overNewest } from '@/ui/save/patch-form';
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
 * Changes the person's schedules as the service has them at that moment: another window or device may have added
 * some since they were shown. One change after another, or the second would write the list without the first.
 */
function changeMine(
  agentId: string,
  change: (mine: ScheduleTrigger[]) => ScheduleTrigger[],
): Promise<unknown> {
  const write = async () => {
    const { triggers } = await getApi()!.getAgent(agentId);
    return saveScheduleTriggers(agentId, change(splitSchedules(triggers).mine));
  };
  const written = last.then(write);
  last = written.catch(() => {});
  return written;
}

const words = (schedule: AgentTrigger) => JSON.stringify(triggerConfig(schedule));

/**
 * Every written list has new ids, so a schedule is also known by what it says. Somebody may have changed it since `shown`
 * was read: then it is new in the list and has the same task, or the same place and hours.
 */
export function placeOf(
  schedule: ScheduleTrigger,
  list: readonly AgentTrigger[],
  shown?: readonly AgentTrigger[],
): number {
  const known = schedule.id ? list.findIndex(({ id }) => id === schedule.id) : -1;
  if (known >= 0) return known;
  const same = list.findIndex((each) => words(each) === words(schedule));
  if (same >= 0 || !shown) return same;
  const before = listSchedules(shown).map((each) => words(each.schedule));
  const place = before.indexOf(words(schedule));
  const { prompt, cron } = triggerConfig(schedule);
  const isNew = (each: AgentTrigger) => !before.includes(words(each));
  const moved = list.findIndex((each) => isNew(each) && triggerConfig(each).prompt === prompt);
  if (moved >= 0) return moved;
  const there = list[place];
  return there && isNew(there) && triggerConfig(there).cron === cron ? place : -1;
}

/** What the person can change about a schedule: its hours are those of its time zone. */
function partsOf(schedule: ScheduleTrigger) {
  const { cron, timezone, prompt } = triggerConfig(schedule);
  return { times: { cron, timezone }, prompt, is_active: schedule.is_active };
}

/** Where the person's `old` one stands that they have changed. A try whose answer got lost may have stored `next`. */
const placeOfChanged = (
  old: ScheduleTrigger,
  next: ScheduleTrigger,
  mine: readonly ScheduleTrigger[],
  shown: readonly AgentTrigger[],
): number =>
  [placeOf(old, mine), placeOf(next, mine), placeOf(old, mine, shown)].find((place) => place >= 0) ?? -1;

/** What the person is about to replace by `next`, as it stands by now; undefined when it is gone. */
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

/** `shown` is the list in which the person has seen it. */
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

/** False when it is gone. */
async function saveByAgent(
  agentId: string,
  next: ScheduleTrigger,
  old: ScheduleTrigger,
  shown: readonly AgentTrigger[],
): Promise<boolean> {
  const now = await newestSchedule(agentId, old, next, shown);
  if (!now?.id || !isAgentSchedule(now)) return false;
  const { times, ...rest } = overNewest(partsOf(old), partsOf(next), partsOf(now));
  // Whole: a service may replace by it all that it has.
  await getApi()!.updateAgentTrigger(agentId, now.id, { ...times, ...rest });
  return true;
}

/**
 * Stores a new schedule, or what the person has changed of an old one. One that is gone comes back as the person's own:
 * whoever saves it has heard of that.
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
      ? overNewest(partsOf(old), partsOf(next), partsOf(now))
      : partsOf(next);
    return mine.with(at, { ...now, config: { ...now.config, ...times, prompt }, is_active });
  });
}

/** Answers what brings it back; the agent's own schedules can't be written again. */
export async function removeSchedule(
  agentId: string,
  schedule: ScheduleTrigger,
  shown: readonly AgentTrigger[],
): Promise<(() => Promise<unknown>) | undefined> {
  if (isAgentSchedule(schedule) && schedule.id) {
    await getApi()!.deleteAgentTrigger(agentId, schedule.id).catch(orGone);
    return undefined;
  }
  let at = -1;
  let gone = schedule;
  await changeMine(agentId, (mine) => {
    at = placeOf(schedule, mine, shown);
    gone = mine[at] ?? schedule;
    return mine.filter((_, index) => index !== at);
  });
  // A try whose answer got lost may have brought it back already: twice there, it would wake the agent twice.
  return () =>
    changeMine(agentId, (mine) =>
      placeOf(gone, mine) < 0 ? mine.toSpliced(at < 0 ? mine.length : at, 0, gone) : mine,
    );
}
