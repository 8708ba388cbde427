import { useMemo } from 'react';
import { untilKnown } from './until-known';
import { Uploads } from './uploads';

const kept = new Map<string, Uploads>();
const ownerless = untilKnown<Uploads>();

/** Returns the files attached to a place's unsent message. They are kept for their person while the page is open. */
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
