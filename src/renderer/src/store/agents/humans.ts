import type { Human } from '@/lib/records/people';
import { detectTimeZone, timeZoneToUpdate } from '@/lib/time-zone';
import { counters, getApi, getState, setState } from '../state';

/** Sets `is_me`, because the service doesn't say which of the people is signed in here. */
export const markMe = (human: Human): Human => ({
  ...human,
  is_me: human.user_id === getState().profile?.user.id,
});

export function upsertHuman(human: Human): void {
  setState(({ humans }) => {
    const record = markMe(human);
    const known = humans.some((entry) => entry.user_id === human.user_id);
    if (!known) return { humans: [...humans, record] };
    return {
      humans: humans.map((entry) => (entry.user_id === human.user_id ? { ...entry, ...record } : entry)),
    };
  });
}

/** Stores the person's updated record, unless another workspace was loaded during the request. */
async function saveMe(request: Promise<Human>): Promise<Human> {
  const generation = counters.loadGeneration;
  const human = await request;
  if (generation === counters.loadGeneration) upsertHuman(human);
  return human;
}

export const saveMyHandle = async (handle: string): Promise<Human> => saveMe(getApi()!.setMyHandle(handle));
export const saveMyGender = async (gender: string | null): Promise<Human> =>
  saveMe(getApi()!.setMyGender(gender));

/** Reports this computer's time zone to the service if it has changed. Agents state times in the person's zone. */
export async function syncTimeZone(): Promise<void> {
  const me = getState().humans.find((human) => human.is_me);
  const zone = timeZoneToUpdate(me, detectTimeZone());
  const api = getApi();
  if (zone && api) await saveMe(api.setMyTimezone(zone)).catch(() => {});
}
