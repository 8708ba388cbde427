import type { TalkSettingsView } from '@shared/bolm-bridge';
import type { Agent } from '@/lib/records/agents';
import { pendingGuideAgent, withoutGuide } from '@/store/agents/agents';

export type IslandPlace = TalkSettingsView['place'];

export const ISLAND_PLACES_MAC: readonly IslandPlace[] = ['notch', 'top', 'edge', 'off'];
export const ISLAND_PLACES_WINDOWS: readonly IslandPlace[] = ['top', 'corner', 'edge', 'off'];

export const AUTO_TARGET = 'auto';
export const STOP_KEY_OFF = 'off';

/** Returns the agents that the person can talk to. */
export function talkTargets(agents: Agent[]): Agent[] {
  const guide = pendingGuideAgent(agents);
  const others = withoutGuide(agents).filter(
    ({ is_active, suspended_reason }) => is_active !== false && !suspended_reason,
  );
  return guide ? [guide, ...others] : others;
}

interface TalkForm {
  place: IslandPlace;
  stopKey: string;
  key: string;
  answer: TalkSettingsView['answer'];
  target: string;
  notesOn: boolean;
  notesWait: boolean;
  notesDone: boolean;
}

/** Returns the form's values. Settings from an older version may lack fields, which then get their defaults. */
export function talkFormOf(
  settings: Omit<TalkSettingsView, 'place' | 'stopKey' | 'notes'> & Partial<TalkSettingsView>,
  targets: readonly Agent[],
  isWindows: boolean,
): TalkForm {
  const { place, catVisible, stopKey, key, answer, target, notes } = settings;
  const usualPlace = isWindows ? 'corner' : 'notch';
  return {
    place: place ?? (catVisible === false ? 'off' : usualPlace),
    stopKey: stopKey ?? (isWindows ? 'ctrl-alt-period' : 'opt-cmd-period'),
    key,
    answer,
    target: targets.some(({ id }) => id === target) ? target : AUTO_TARGET,
    notesOn: notes?.on ?? true,
    notesWait: notes?.wait ?? true,
    notesDone: notes?.done ?? true,
  };
}

/** Returns the settings to store. The three notification switches are one setting, so a change to one sends all. */
export function talkPatch(changed: Partial<TalkForm>, now: TalkForm) {
  const { notesOn, notesWait, notesDone, ...rest } = changed;
  const hasNotes = [notesOn, notesWait, notesDone].some((flag) => flag !== undefined);
  return hasNotes ? { ...rest, notes: { on: now.notesOn, wait: now.notesWait, done: now.notesDone } } : rest;
}
