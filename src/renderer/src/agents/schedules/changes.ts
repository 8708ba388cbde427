import type { AgentTrigger } from '@/lib/records/agents';
import { getApi } from '@/store/state';
import {
  isAgentSchedule,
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

/** Every written list has new ids, so a schedule is also known by what it says. */
export function placeOf(schedule: ScheduleTrigger, list: readonly AgentTrigger[]): number {
  const known = schedule.id ? list.findIndex(({ id }) => id === schedule.id) : -1;
  return known >= 0 ? known : list.findIndex((each) => words(each) === words(schedule));
}

export async function switchSchedule(agentId: string, schedule: ScheduleTrigger, on: boolean): Promise<void> {
  if (isAgentSchedule(schedule) && schedule.id) {
    await getApi()!.updateAgentTrigger(agentId, schedule.id, { is_active: on });
    return;
  }
  await changeMine(agentId, (mine) => {
    const at = placeOf(schedule, mine);
    return mine.map((each, index) => (index === at ? { ...each, is_active: on } : each));
  });
}

/** Puts the new one in the old one's place. What was removed elsewhere meanwhile comes back: somebody has just written it. */
export async function saveSchedule(
  agentId: string,
  next: ScheduleTrigger,
  old: ScheduleTrigger | undefined,
): Promise<void> {
  if (old?.id && isAgentSchedule(old)) {
    const { cron, timezone, prompt } = triggerConfig(next);
    await getApi()!.updateAgentTrigger(agentId, old.id, {
      cron,
      timezone,
      prompt,
      is_active: next.is_active,
    });
    return;
  }
  await changeMine(agentId, (mine) => {
    // A try whose answer got lost may have stored it already.
    const at = [old, next].map((each) => (each ? placeOf(each, mine) : -1)).find((place) => place >= 0);
    return at === undefined ? [...mine, next] : mine.with(at, next);
  });
}

/** Answers what brings it back; the agent's own schedules can't be written again. */
export async function removeSchedule(
  agentId: string,
  schedule: ScheduleTrigger,
): Promise<(() => Promise<unknown>) | undefined> {
  if (isAgentSchedule(schedule) && schedule.id) {
    await getApi()!.deleteAgentTrigger(agentId, schedule.id);
    return undefined;
  }
  let at = -1;
  await changeMine(agentId, (mine) => {
    at = placeOf(schedule, mine);
    return mine.filter((_, index) => index !== at);
  });
  // A try whose answer got lost may have brought it back already: twice there, it would wake the agent twice.
  return () =>
    changeMine(agentId, (mine) =>
      placeOf(schedule, mine) < 0 ? mine.toSpliced(at < 0 ? mine.length : at, 0, schedule) : mine,
    );
}
