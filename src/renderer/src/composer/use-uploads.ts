import { useMemo, useRef } from 'react';
import { Uploads } from './uploads';

const kept = new Map<string, Uploads>();

/** The files of each place stay with its unsent text, for their own person, as long as the application runs. */
export function useUploads(userId: string | undefined, channelId: string, place: string): Uploads {
  const ownerless = useRef<{ place: string; uploads: Uploads }>(undefined);
  return useMemo(() => {
    // The service may say late who the person is: what they added until then is theirs.
    const early = ownerless.current?.place === place ? ownerless.current.uploads : undefined;
    const key = `${userId} ${place}`;
    const known = early?.snapshot().drafts.length ? early : userId && kept.get(key);
    const uploads = known || new Uploads(channelId);
    ownerless.current = userId ? undefined : { place, uploads };
    if (userId) kept.set(key, uploads);
    return uploads;
  }, [userId, channelId, place]);
}
