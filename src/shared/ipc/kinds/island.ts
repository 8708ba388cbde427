import { z } from 'zod';
import type { Unsubscribe } from '../../bolm-bridge';
import { nothing } from '../clean';
import { message } from '../entries';
import { type TalkAudioBridge, type TalkAudioEvents, talkAudioMessages } from './talk-audio';

export const islandMessages = {
  ...talkAudioMessages,
  'island:ready': message<void>(nothing),
  'island:hits': message<unknown>(z.unknown()),
  'island:action': message<unknown>(z.unknown()),
};

export interface IslandEvents extends TalkAudioEvents {
  'island:state': [state: unknown];
  'island:hover': [over: boolean];
  'island:level': [level: number];
  'island:dodge': [aside: boolean];
  'island:wing': [folded: boolean];
}

/** The island page's `window.bolmIsland`. */
export interface IslandBridge extends TalkAudioBridge {
  ready(): void;
  onState(callback: (state: IslandEvents['island:state'][0]) => void): Unsubscribe;
  onHover(callback: (over: boolean) => void): Unsubscribe;
  onLevel(callback: (level: number) => void): Unsubscribe;
  onDodge(callback: (aside: boolean) => void): Unsubscribe;
  onWing(callback: (folded: boolean) => void): Unsubscribe;
  hits(rectangles: unknown): void;
  action(action: unknown): void;
}
