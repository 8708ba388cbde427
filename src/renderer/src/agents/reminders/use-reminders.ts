/*
 * Keeps an agent's reminders, sorted by time, together with the error of the last failed load.
 * Loads and saves both pass through `replace`, which clears the error and sorts, so the order
 * doesn't depend on the caller.
 */
import { useState } from 'react';
import { type ApiError, toApiError } from '@/lib/api/api-error';
import type { Reminder } from '@/lib/api/reminders';
import { getApi } from '@/store/state';
import { useLoad } from '@/ui/use-load';

/**
 * A missing or unparsable time gives NaN, which becomes infinity. The sort compares for equality
 * first because infinity minus infinity would be NaN.
 */
const timeOf = ({ fire_at }: Reminder) => Date.parse(fire_at ?? '') || Number.POSITIVE_INFINITY;

/** Sorts the next reminder first, and those without a time last. */
const sortRemindersByTime = (reminders: readonly Reminder[]): Reminder[] =>
  [...reminders].sort((a, b) => (timeOf(a) === timeOf(b) ? 0 : timeOf(a) - timeOf(b)));

/** Loads an agent's reminders; null until they are loaded. */
export function useReminders(agentId: string) {
  const [reminders, setReminders] = useState<Reminder[] | null>(null);
  const [error, setError] = useState<ApiError | null>(null);

  const { load, overtake } = useLoad(agentId, async (isLatest) => {
    try {
      const list = await getApi()!.listReminders(agentId);
      // An answer that is no longer the latest is ignored, and so is its failure below.
      if (isLatest()) replace(list);
    } catch (failure) {
      if (!isLatest()) return;
      const problem = toApiError(failure);
      // A missing resource counts as an empty list, not as an error.
      if (problem.isMissing) replace([]);
      else setError(problem);
    }
  });

  const replace = (list: readonly Reminder[]) => {
    overtake();
    setError(null);
    setReminders(sortRemindersByTime(list));
  };
  const drop = (id: string) => {
    overtake();
    // Filtering keeps the order, and a list that hasn't loaded stays null.
    setReminders((list) => list?.filter((each) => each.id !== id) ?? null);
  };
  return { reminders, error, load, replace, drop };
}
