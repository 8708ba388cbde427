import { textOf } from 'bolm-ui/fields';
import type { TriggerBody } from '@/lib/api/agents';
import type { Agent, AgentTrigger } from '@/lib/records/agents';
import { getApi } from '@/store/state';

/** Wakes an agent at certain times. */
export type ScheduleTrigger = AgentTrigger & { type: 'schedule' };

interface ScheduleConfig {
  cron: string;
  timezone: string;
  /** What the agent is asked to do. */
  prompt: string;
  /** Where it runs; only the service decides that. */
  channel_id: string;
}

/** What a schedule says; empty texts for what it doesn't. */
export const triggerConfig = ({ config }: AgentTrigger): ScheduleConfig => ({
  cron: textOf(config?.cron),
  timezone: textOf(config?.timezone),
  prompt: textOf(config?.prompt),
  channel_id: textOf(config?.channel_id),
});

export const defaultTimeZone = (): string =>
  Intl.DateTimeFormat().resolvedOptions().timeZone || 'Europe/Berlin';

export const isAgentSchedule = (trigger: AgentTrigger): boolean => trigger.created_by === 'agent';

/** The person's schedules, and those that the agent set up itself. */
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
 * Writes the person's schedules as a whole, the only way in which the service takes them. The agent's other triggers
 * go along as they are; the schedules that it set up itself are not part of it.
 */
export async function saveScheduleTriggers(
  agentId: string,
  mine: readonly ScheduleTrigger[],
): Promise<Agent> {
  const api = getApi()!;
  const { triggers = [] } = await api.getAgent(agentId);
  const others = triggers.filter(({ type }) => type !== 'schedule');
  return api.updateAgent(agentId, { triggers: [...others, ...mine].map(triggerBody) });
}

interface ListedSchedule {
  /** Names it to the page that edits it; by its place where the service gives no ids. */
  key: string;
  schedule: ScheduleTrigger;
}

/** The person's own first. */
export function listSchedules(triggers: readonly AgentTrigger[] | undefined): ListedSchedule[] {
  const { mine, agent } = splitSchedules(triggers);
  return [...mine, ...agent].map((schedule, index) => ({ key: schedule.id || `i${index}`, schedule }));
}
