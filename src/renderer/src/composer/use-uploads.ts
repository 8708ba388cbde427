import { useMemo } from 'react';
import { untilKnown } from './until-known';
import { Uploads } from './uploads';

const kept = new Map<string, Uploads>();
const ownerless = untilKnown<Uploads>();

/** The files of each place stay with its unsent text, for their own person, as long as the application runs. */
export function useUploads(userId: string | undefined, channelId: string, place: string): Uploads {
  return useMemo(() => {
    const early = ownerless();
    const key = `${userId} ${place}`;
    const written = early.get(place);
    const uploads =
      (written?.snapshot().drafts.length ? written : userId && kept.get(key)) || new Uploads(channelId);
    if (userId) {
      kept.set(key, uploads);
      early.delete(place);
    } else early.set(place, uploads);
    return uploads;
  }, [userId, channelId, place]);
}
