import { useState } from 'react';
import type { AgentTrigger } from '@/lib/records/agents';
import { placeOf } from './changes';
import { listSchedules, type ScheduleTrigger } from './triggers';

/**
 * Returns the schedule that a page edits, and a function that receives its stored version. The schedule is tracked
 * through changes of the list, because every save gives the schedules new ids.
 */
export function useOpenSchedule(triggers: readonly AgentTrigger[], itemKey: string | null) {
  const [known, setKnown] = useState<{ schedule: ScheduleTrigger; triggers: readonly AgentTrigger[] }>();
  let schedule = known?.schedule;
  if (known?.triggers !== triggers) {
    const listed = listSchedules(triggers);
    const all = listed.map((each) => each.schedule);
    const at = known
      ? placeOf(known.schedule, all, known.triggers)
      : listed.findIndex(({ key }) => key === itemKey);
    // If it was deleted elsewhere, keep showing the last known version.
    schedule = all[at] ?? schedule;
    if (schedule) setKnown({ schedule, triggers });
  }
  const noteStored = (stored: ScheduleTrigger) => setKnown({ schedule: stored, triggers });
  return [schedule, noteStored] as const;
}
