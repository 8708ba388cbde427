/*
 * Offers the requests that list the humans and change the handle, gender or time zone of the
 * signed-in person, each change sending just its own field.
 */
import { readHuman } from '@/lib/readers/people';
import type { Human } from '@/lib/records/people';
import { toApiError } from './api-error';
import { listOf, within } from './responses';
import { HUMANS } from './start-paths';
import type { Transport } from './transport';

export const peopleEndpoints = (api: Transport) => {
  const changeMe = (change: Partial<Human>) =>
    api.read(within('human', readHuman), 'PUT', '/bolm/humans/me', change);

  return {
    listHumans: async (): Promise<Human[]> => {
      try {
        return listOf(await api.req('GET', HUMANS), 'humans', readHuman);
      } catch (error) {
        // A service without this list counts as one without humans. Other errors are passed on, so
        // that a failure doesn't look like an empty list.
        if (toApiError(error).isMissing) return [];
        throw error;
      }
    },
    setMyHandle: (handle: string) => changeMe({ handle }),
    setMyGender: (gender: string | null) => changeMe({ gender }),
    setMyTimezone: (timezone: string) => changeMe({ timezone }),
  };
};
