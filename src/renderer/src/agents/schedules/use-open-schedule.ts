import { useState } from 'react';
import type { AgentTrigger } from '@/lib/records/agents';
import { placeOf } from './changes';
import { listSchedules, type ScheduleTrigger } from './triggers';

/** The schedule that a page is about. Once found it is followed: every change of the list gives the person's new ids. */
export function useOpenSchedule(
  triggers: readonly AgentTrigger[] | undefined,
  itemKey: string | null,
): ScheduleTrigger | undefined {
  const [known, setKnown] = useState<ScheduleTrigger>();
  const listed = listSchedules(triggers);
  const all = listed.map(({ schedule }) => schedule);
  const named = listed.find(({ key }) => key === itemKey)?.schedule;
  const schedule = named ?? (known && all[placeOf(known, all)]);
  if (schedule && schedule !== known) setKnown(schedule);
  // Changed or removed elsewhere, it is still what the person has before them.
  return schedule ?? known;
}
