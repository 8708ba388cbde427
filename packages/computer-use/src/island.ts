import type { IslandTalk } from '@shared/ipc/kinds/island';
import type { WebContents } from 'electron';
import { act } from './island/actions';
import { draw, hasRoomForNotes, island, startIsland } from './island/controller';
import { islandEvents } from './island/events';
import type { IslandSettings } from './island/settings';
import { stopAll } from './island/stop-all';
import { dodgeIsland, islandPage } from './island/window';
import { surroundings } from './setup';

export { islandEvents };

export interface IslandNote {
  agentId: string | null;
  name: string;
  text: string;
  channelId: string | null;
  orgId: string | null;
  threadRootId: string | null;
  messageId: string | null;
  /** The message waits for an answer; of agents in other organisations only this tells it. */
  asks: boolean;
  appFocused: boolean;
}

export function registerIslandIPC(): void {
  startIsland();
  surroundings().host.listen('island:action', act);
}

/** Loads the island's page, so that it can record from the first press on. */
export function prepareIsland(): void {
  island.prepared = true;
  draw();
}

/** Null until the page can record. */
export const islandWebContents = (): WebContents | null => islandPage();

export function islandSettings(settings: IslandSettings): void {
  island.settings = settings;
  draw();
}

export function islandTalk(talk: IslandTalk | null): void {
  island.talk = talk;
  if (talk?.phase === 'listen' && talk.level !== null)
    surroundings().host.sendTo('island', 'island:level', talk.level);
  draw();
}

/** The person pressed the shortcut that stops all agents on this computer. Tools that remap keys press it too. */
export function islandStopKey(_synthetic: boolean): void {
  stopAll();
}

let noteCount = 0;

/** Whether the island shows this note in place of a system notification. */
export function islandNote({ agentId, asks, appFocused, ...note }: IslandNote): boolean {
  const waits = asks || island.agents.some(({ id, mood }) => id === agentId && mood === 'waiting');
  const kind = waits ? 'wait' : 'done';
  const { notes } = island.settings;
  if (!agentId || appFocused || !notes.on || !notes[kind] || !hasRoomForNotes()) return false;
  if (!island.notes.add({ ...note, id: String(++noteCount), kind, agentId })) return false;
  draw();
  return true;
}

/** Moves the island away from where an agent is about to act; done once it has left. */
export const islandDodge = (x: number, y: number): Promise<void> => dodgeIsland({ x, y });

/** Whose agents they were has signed out. */
export function clearIsland(): void {
  island.agents = [];
  island.notes.clear();
  draw();
}
