import { useStore } from '@/store/state';
import { useKnownAgents } from '@/ui/known-agents';
import { type PlaceOf, threadPlace } from './thread-words';

/** Returns a function that names a conversation. It prefers the name in the store, as a thread's may be outdated. */
export function usePlaceOf(): PlaceOf {
  const agents = useKnownAgents().byId;
  const channels = useStore((state) => state.channels);
  return (place) => threadPlace(channels.find(({ id }) => id === place.id) ?? place, agents);
}
