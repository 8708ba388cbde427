import type { MemoryOrigin } from '@/lib/records/memories';
import { useAgentsIndex } from '@/ui/people';
import { memoryOriginName, memoryOriginText } from './records';

type Origin = MemoryOrigin | null | undefined;

/** Returns functions that describe where a memory comes from, with the agents' current names. */
export function useMemoryOrigin() {
  const { byId } = useAgentsIndex();
  const agentName = (id: string) => byId.get(id)?.name;
  return {
    text: (origin: Origin) => memoryOriginText(origin, agentName),
    /** Returns the name of the origin as the subject of a sentence. */
    name: (origin: Origin) => memoryOriginName(origin, agentName),
  };
}
