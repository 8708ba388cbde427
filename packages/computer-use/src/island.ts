import { EventEmitter } from 'node:events';
import type { IslandTalk } from '@shared/ipc/kinds/island';
import type { WebContents } from 'electron';

export interface IslandNote {
  agentId: string | null;
  name: string;
  text: string;
  channelId: string | null;
  orgId: string | null;
  threadRootId: string | null;
  messageId: string | null;
  appFocused: boolean;
}

export interface IslandSettings {
  place: string;
  notes: { on: boolean; wait: boolean; done: boolean };
  keyShort: string;
  keyLabel: string;
  mode: 'hold' | 'toggle' | 'off';
  toggleLabel: string;
  target: { id: string; name: string } | null;
  /** `viaWatcher`: the key watcher hears it; otherwise it is taken as a global shortcut while agents work here. */
  stop: { label: string; accelerator: string; viaWatcher: boolean } | null;
}

/** What the person does at the island that push-to-talk has to carry out. */
export const islandEvents = new EventEmitter<{
  'talk-stop': [];
  'talk-open': [];
  'talk-action': [id: string];
}>();

/** Loads the island's page, so that it can record from the first press on. */
export function prepareIsland(): void {}

export const islandWebContents = (): WebContents | null => null;

export function islandSettings(_settings: IslandSettings): void {}

export function islandTalk(_talk: IslandTalk | null): void {}

/** The person pressed the shortcut that stops all agents on this computer. */
export function islandStopKey(_synthetic: boolean): void {}

/** Whether the island shows this note in place of a system notification: there is no island yet. */
export const islandNote = (_note: IslandNote): boolean => false;

/** Moves the island away from where an agent is about to act; done once it has left. */
export async function islandDodge(_x: number, _y: number): Promise<void> {}
