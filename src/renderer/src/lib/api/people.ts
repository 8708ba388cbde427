import type { Human } from '@/store/records';
import { listOf, member } from './answers';
import { toApiError } from './api-error';
import type { Transport } from './transport';

export const peopleEndpoints = (api: Transport) => {
  const changeMe = async (change: Partial<Human>) =>
    member<Human>(await api.req('PUT', '/bolm/humans/me', change), 'human');

  return {
    listHumans: async (): Promise<Human[]> => {
      try {
        return listOf(await api.req('GET', '/bolm/humans'), 'humans');
      } catch (error) {
        if (toApiError(error).isMissing) return [];
        throw error;
      }
    },
    setMyHandle: (handle: string) => changeMe({ handle }),
    setMyGender: (gender: string | null) => changeMe({ gender }),
    setMyTimezone: (timezone: string) => changeMe({ timezone }),
  };
};
