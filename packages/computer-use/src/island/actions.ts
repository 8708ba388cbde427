import type { IslandAction } from '@shared/ipc/kinds/island';
import { overlayControl, overlayHideHints, overlayStop } from '../overlay';
import { askToStop } from '../overlay/stop';
import { dependencies } from '../setup';
import { decide } from './approvals';
import { draw, island } from './controller';
import { islandEvents } from './events';

/** Carries out what the person does at the island. */
export function act(action: IslandAction): void {
  const { host } = dependencies();
  switch (action.type) {
    case 'decide':
      void decide(action.id, action.allow, draw);
      break;
    case 'stop':
      stop(action.agentId);
      break;
    case 'hide-hints':
      overlayHideHints();
      break;
    case 'mode':
      island.controlMode = action.mode;
      draw();
      break;
    case 'open-bolm':
      host.revealBolm();
      break;
    case 'open-agent':
      openAgent(action.agentId);
      break;
    case 'note-open':
      openNote(action.id);
      break;
    case 'talk-action':
      islandEvents.emit('talk-action', action.id);
      break;
    default:
      islandEvents.emit(action.type);
  }
}

/** Stops an agent, through the capsule only if it works on this computer: otherwise it has no active row there. */
function stop(agentId: string): void {
  const isHere = overlayControl()?.agents.some(
    ({ id, ending, stopped }) => id === agentId && !ending && !stopped,
  );
  void (isHere ? overlayStop(agentId) : askToStop(agentId));
}

/** Opens the conversation in which the agent works. A waiting agent reports none, so its direct messages open. */
function openAgent(agentId: string): void {
  const agent = island.agents.find(({ id }) => id === agentId);
  openPlace({ agentId, channelId: null, orgId: null, threadRootId: null, ...agent, messageId: null });
}

function openNote(id: string): void {
  const note = island.notes.take(id);
  draw();
  if (note) openPlace(note);
}

interface Place {
  agentId: string;
  channelId: string | null;
  orgId: string | null;
  threadRootId: string | null;
  messageId: string | null;
}

function openPlace({ agentId, channelId, orgId, threadRootId, messageId }: Place): void {
  const { host } = dependencies();
  if (channelId) void host.openInMain('bolm:open-channel', channelId, orgId, { threadRootId, messageId });
  else void host.openInMain('bolm:deep-link', `zavi-bolm://dm/${encodeURIComponent(agentId)}`);
}
