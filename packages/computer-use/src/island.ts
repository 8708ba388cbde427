import type { IslandTalk } from '@shared/ipc/kinds/island';
import type { WebContents } from 'electron';
import { act } from './island/actions';
import { draw, hasRoomForNotes, island, startIsland } from './island/controller';
import { islandEvents } from './island/events';
import type { IslandSettings } from './island/settings';
import { stopAll } from './island/stop-all';
import { dodgeIsland, islandPage } from './island/window';
import { dependencies } from './setup';

export { islandEvents };

export interface IslandNote {
  agentId: string | null;
  name: string;
  text: string;
  channelId: string | null;
  orgId: string | null;
  threadRootId: string | null;
  messageId: string | null;
  /** The agent waits for the person's answer. For agents of other organisations, only this note shows that. */
  asks: boolean;
  appFocused: boolean;
}

export function registerIslandIPC(): void {
  startIsland();
  dependencies().host.listen('island:action', act);
}

/** Loads the island's page early: it records for push-to-talk and must be ready at the first key press. */
export function prepareIsland(): void {
  island.prepared = true;
  draw();
}

/** The island's page, which records for push-to-talk; null until it is ready. */
export const islandWebContents = (): WebContents | null => islandPage();

export function islandSettings(settings: IslandSettings): void {
  island.settings = settings;
  draw();
}

export function islandTalk(talk: IslandTalk | null): void {
  island.talk = talk;
  if (talk?.phase === 'listen' && talk.level !== null)
    dependencies().host.sendTo('island', 'island:level', talk.level);
  draw();
}

/** Handles the shortcut that stops all agents here. Synthetic presses count, since key-remapping tools send them. */
export function islandStopKey(_synthetic: boolean): void {
  stopAll();
}

let noteCount = 0;

/** Shows a note at the island. Returns false if it can't, so that a system notification is shown instead. */
export function islandNote({ agentId, asks, appFocused, ...note }: IslandNote): boolean {
  const waits = asks || island.agents.some(({ id, mood }) => id === agentId && mood === 'waiting');
  const kind = waits ? 'wait' : 'done';
  const { notes } = island.settings;
  if (!agentId || appFocused || !notes.on || !notes[kind] || !hasRoomForNotes()) return false;
  if (!island.notes.add({ ...note, id: String(++noteCount), kind, agentId })) return false;
  draw();
  return true;
}

/** Moves the island away from where an agent is about to act; resolves once it is out of the way. */
export const islandDodge = (x: number, y: number): Promise<void> => dodgeIsland({ x, y });

/** Removes the agents and notes of a person who has signed out. */
export function clearIsland(): void {
  island.agents = [];
  island.notes.clear();
  draw();
}
