import { useCallback, useEffect, useRef, useState } from 'react';
import { type ApiError, toApiError } from '@/lib/api/api-error';
import type { Reminder } from '@/lib/api/reminders';
import { getApi } from '@/store/state';

const timeOf = ({ fire_at }: Reminder) => Date.parse(fire_at ?? '') || Number.POSITIVE_INFINITY;

/** The next first; those without a time last. */
const sortRemindersByTime = (reminders: readonly Reminder[]): Reminder[] =>
  [...reminders].sort((a, b) => (timeOf(a) === timeOf(b) ? 0 : timeOf(a) - timeOf(b)));

/** An agent's reminders; null until they are there. */
export function useReminders(agentId: string) {
  const [reminders, setReminders] = useState<Reminder[] | null>(null);
  const [error, setError] = useState<ApiError | null>(null);
  /** An answer to an older question must not undo what has been learned since. */
  const version = useRef(0);

  const replace = useCallback((list: readonly Reminder[]) => {
    version.current += 1;
    setError(null);
    setReminders(sortRemindersByTime(list));
  }, []);

  const load = useCallback(async () => {
    version.current += 1;
    const mine = version.current;
    try {
      const list = await getApi()!.listReminders(agentId);
      if (mine === version.current) replace(list);
    } catch (failure) {
      if (mine !== version.current) return;
      const problem = toApiError(failure);
      if (problem.isMissing) replace([]);
      else setError(problem);
    }
  }, [agentId, replace]);

  useEffect(() => {
    void load();
    return () => {
      version.current += 1;
    };
  }, [load]);

  const drop = (id: string) => {
    version.current += 1;
    setReminders((list) => list?.filter((each) => each.id !== id) ?? null);
  };
  return { reminders, error, load, replace, drop };
}
