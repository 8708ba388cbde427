/*
 * Gives demo agents their starting triggers and reminders. The triggers are a constant, because
 * cron expressions hold no calendar date, while the reminders come from a function that computes
 * their times from the current day. `addTimes` joins both to a world by agent id, so the agents
 * named here must already be in that world when it runs.
 */
import type { Reminder } from '@/lib/api/reminders';
import type { AgentTrigger } from '@/lib/records/agents';
import type { World } from '../world/world';

/**
 * Builds a trigger that runs by the clock, which is why the two event fields are null. The time
 * zone is that of the running process, so "30 7 * * 1-5" means half past seven local time from
 * Monday to Friday. `more` is spread last and therefore wins over the defaults; this is how
 * `tr_tax` starts inactive.
 */
const schedule = (
  id: string,
  cron: string,
  prompt: string,
  more: Partial<AgentTrigger> = {},
): AgentTrigger => ({
  id,
  type: 'schedule',
  module_name: null,
  event_type: null,
  config: { cron, timezone: Intl.DateTimeFormat().resolvedOptions().timeZone, prompt },
  is_active: true,
  ...more,
});

/**
 * Keyed by agent id. The schedule `tr_week` also appears in a `schedule_created` note in the
 * workshop scenes with the same id, cron expression and prompt, so a change to one needs the same
 * change to the other.
 */
const TRIGGERS: Record<string, AgentTrigger[]> = {
  a_bruno: [
    schedule('tr_bank', '30 7 * * 1-5', 'Kontoauszüge holen und offene Rechnungen abgleichen'),
    schedule('tr_tax', '0 9 5 * *', 'Umsatzsteuer vorbereiten', { is_active: false }),
    {
      id: 'tr_paid',
      type: 'module_event',
      module_name: 'ledger',
      event_type: 'invoice.paid',
      is_active: true,
      config: null,
    },
    schedule('tr_week', '0 8 * * 1', 'Wochenstand der offenen Rechnungen schreiben', { created_by: 'agent' }),
  ],
  a_mats: [schedule('tr_stock', '0 */4 * * *', 'Bestände prüfen und melden, was knapp wird')],
  a_finn: [schedule('tr_lifts', '0 18 * * 4', 'Ask who needs a lift to the regatta')],
};

/**
 * Returns the given local hour on a day counted from today, as a UTC string. In a zone one hour
 * ahead of UTC, hour 9 becomes "08:00:00.000Z".
 */
function inDays(days: number, hour: number): string {
  const day = new Date();
  // `setDate` carries days beyond the month's end into the next month: 12 days from 25 January
  // sets day 37, which is 6 February.
  day.setDate(day.getDate() + days);
  // Set after the date, in local time, so the hour stays the same even if the clocks change
  // between today and that day.
  day.setHours(hour, 0, 0, 0);
  return day.toISOString();
}

/**
 * A function, not a constant, so that the times count from the moment of the call and each call
 * returns new objects.
 */
const reminders = (): Record<string, Reminder[]> => ({
  a_bruno: [
    {
      id: 'rem_husum',
      fire_at: inDays(1, 10),
      note: 'Nachfragen, ob Café Husum das Angebot angenommen hat',
      created_by: 'agent',
      channel_kind: 'channel',
      channel_id: 'allgemein',
      channel_name: 'allgemein',
      thread_root_id: 'msg_husum',
    },
    {
      id: 'rem_fair',
      fire_at: inDays(12, 9),
      note: 'Standmiete für die Messe überweisen',
      created_by: 'user',
      channel_kind: 'dm',
    },
  ],
});

/** Adds the triggers and reminders that start the demo's agents. */
export function addTimes(world: World) {
  // The assignment throws if the world lacks one of these agents. The clone keeps later changes to
  // a world's triggers out of the shared constant, so another world in the same process starts
  // with the original values.
  for (const [agent, triggers] of Object.entries(TRIGGERS)) {
    world.agents.get(agent)!.triggers = structuredClone(triggers);
  }
  // No clone is needed here, since `reminders()` has just built these lists for this call alone.
  for (const [agent, list] of Object.entries(reminders())) world.reminders.set(agent, list);
}
