import type { IslandAgent } from '@shared/bolm-bridge';
import type {
  IslandApproval,
  IslandControl,
  IslandKind,
  IslandPageNote,
  IslandTalk,
} from '@shared/ipc/kinds/island';
import type { PlaceChoice } from './place';

/** Everything that could be shown at the island. */
export interface Wishes {
  choice: PlaceChoice;
  /** Somebody is signed in. */
  home: boolean;
  approval?: IslandApproval;
  talk?: IslandTalk;
  control?: IslandControl;
  note?: IslandPageNote;
  agents: readonly IslandAgent[];
  /** The capsule is at the island's usual place and already shows which agents operate this computer. */
  capsuleHere: boolean;
}

/** Returns what the island shows. Whatever waits for the person comes first. */
export function islandKind(wishes: Wishes): IslandKind {
  const { choice, approval, talk, control, note, agents, capsuleHere } = wishes;
  // Push-to-talk is shown even if nobody is signed in, because its error message then says so.
  if (!wishes.home) return talk ? 'talk' : 'none';
  if (approval) return 'approval';
  if (talk && !talk.waits) return 'talk';
  if (control && !capsuleHere) return 'control';
  if (talk) return 'talk';
  // If the person has switched the island off or chosen the cat instead, nothing less urgent is shown.
  if (choice === 'off' || choice === 'edge') return 'none';
  if (note) return 'note';
  if (capsuleHere) return 'none';
  return agents.length > 0 ? 'agents' : 'rest';
}
