import type { IslandAgent } from '@shared/bolm-bridge';
import type {
  IslandApproval,
  IslandControl,
  IslandKind,
  IslandPageNote,
  IslandTalk,
} from '@shared/ipc/kinds/island';
import type { PlaceChoice } from './place';

/** All that wants to be seen at the island. */
export interface Wishes {
  choice: PlaceChoice;
  /** Signed in, on a system where agents work. */
  home: boolean;
  approval?: IslandApproval;
  talk?: IslandTalk;
  control?: IslandControl;
  note?: IslandPageNote;
  agents: readonly IslandAgent[];
  /** The capsule stands where the island would, and shows who operates this computer. */
  capsuleHere: boolean;
}

/** Whatever waits for the person comes first. */
export function islandKind(wishes: Wishes): IslandKind {
  const { choice, approval, talk, control, note, agents, capsuleHere } = wishes;
  // Whoever wants to speak has to learn that they are signed out.
  if (!wishes.home) return talk ? 'talk' : 'none';
  if (approval) return 'approval';
  if (talk && !talk.waits) return 'talk';
  if (control && !capsuleHere) return 'control';
  if (talk) return 'talk';
  // There the person wants to see it only while agents operate or they speak.
  if (choice === 'off' || choice === 'edge') return 'none';
  if (note) return 'note';
  if (capsuleHere) return 'none';
  return agents.length > 0 ? 'agents' : 'rest';
}
