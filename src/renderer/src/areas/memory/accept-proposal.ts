import { throwUnlessDone } from '@/lib/api/api-error';
import type { MemoryEntry } from '@/lib/records/memories';
import { getApi } from '@/store/state';

/** Accepts a proposal: its text replaces that of the entry it is for, and the proposal is deleted. */
export async function acceptProposal({ id, proposal_for, description, content }: MemoryEntry): Promise<void> {
  const api = getApi()!;
  const isTaken = ({ name, ...entry }: MemoryEntry) =>
    name.toLowerCase() === proposal_for?.toLowerCase() &&
    entry.description === description &&
    entry.content === content;
  await api.acceptMemory(id).catch((failure) =>
    throwUnlessDone(failure, async () => {
      const entries = await api.listMemories();
      return !entries.some((entry) => entry.id === id) && entries.some(isTaken);
    }),
  );
}
