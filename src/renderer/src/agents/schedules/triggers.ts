import { textOf } from 'bolm-ui/fields';
import type { TriggerBody } from '@/lib/api/agents';
import type { Agent, AgentTrigger } from '@/lib/records/agents';
import { getApi } from '@/store/state';

/** A trigger that wakes an agent at certain times. */
export type ScheduleTrigger = AgentTrigger & { type: 'schedule' };

interface ScheduleConfig {
  cron: string;
  timezone: string;
  /** The task for the agent. */
  prompt: string;
  /** The conversation in which the agent does the task. The service chooses it, not the person. */
  channel_id: string;
}

/** Returns the settings of a schedule, with empty texts for those that are missing. */
export const triggerConfig = ({ config }: AgentTrigger): ScheduleConfig => ({
  cron: textOf(config?.cron),
  timezone: textOf(config?.timezone),
  prompt: textOf(config?.prompt),
  channel_id: textOf(config?.channel_id),
});

export const defaultTimeZone = (): string =>
  Intl.DateTimeFormat().resolvedOptions().timeZone || 'Europe/Berlin';

export const isAgentSchedule = (trigger: AgentTrigger): boolean => trigger.created_by === 'agent';

/** Separates the person's schedules from those that the agent created itself. */
export function splitSchedules(triggers: readonly AgentTrigger[] = []) {
  const schedules = triggers.filter((trigger): trigger is ScheduleTrigger => trigger.type === 'schedule');
  return {
    mine: schedules.filter((schedule) => !isAgentSchedule(schedule)),
    agent: schedules.filter(isAgentSchedule),
  };
}

const triggerBody = ({ type, module_name, event_type, config, is_active }: AgentTrigger): TriggerBody => ({
  type,
  module_name: module_name ?? null,
  event_type: event_type ?? null,
  config: config ?? null,
  is_active,
});

/**
 * Saves all of the person's schedules, since the service only accepts a complete list of triggers. The agent's other
 * triggers are sent unchanged. Schedules that the agent created itself aren't part of this list.
 */
export async function saveScheduleTriggers(
  agentId: string,
  mine: readonly ScheduleTrigger[],
  org?: string | null,
): Promise<Agent> {
  const api = getApi()!;
  const { triggers = [] } = await api.getAgent(agentId, org);
  const others = triggers.filter(({ type }) => type !== 'schedule');
  return api.updateAgent(agentId, { triggers: [...others, ...mine].map(triggerBody) }, org);
}

interface ListedSchedule {
  /** Identifies the schedule for the page that edits it: its id, or its position in the list if it has no id. */
  key: string;
  schedule: ScheduleTrigger;
}

/** Lists the person's schedules first, then those that the agent created itself. */
export function listSchedules(triggers: readonly AgentTrigger[] | undefined): ListedSchedule[] {
  const { mine, agent } = splitSchedules(triggers);
  return [...mine, ...agent].map((schedule, index) => ({ key: schedule.id || `i${index}`, schedule }));
}
