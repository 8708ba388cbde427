import { useState } from 'react';
import type { AgentTrigger } from '@/lib/records/agents';
import { placeOf } from './changes';
import { listSchedules, type ScheduleTrigger } from './triggers';

/**
 * The schedule that a page is about, and what tells how it was stored from there. Once found it is followed: every change
 * of the list gives the person's new ids.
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
    // Removed elsewhere, it is still what the person has before them.
    schedule = all[at] ?? schedule;
    if (schedule) setKnown({ schedule, triggers });
  }
  const noteStored = (stored: ScheduleTrigger) => setKnown({ schedule: stored, triggers });
  return [schedule, noteStored] as const;
}
