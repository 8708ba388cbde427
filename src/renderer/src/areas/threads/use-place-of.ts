import { useStore } from '@/store/state';
import { useKnownAgents } from '@/ui/known-agents';
import { type PlaceOf, threadPlace } from './thread-words';

/** By the name that a channel has now: the one that came with a thread may be older. */
export function usePlaceOf(): PlaceOf {
  const agents = useKnownAgents().byId;
  const channels = useStore((state) => state.channels);
  return (place) => threadPlace(channels.find(({ id }) => id === place.id) ?? place, agents);
}
