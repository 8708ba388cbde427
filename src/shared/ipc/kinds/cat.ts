import { z } from 'zod';
import type { Unsubscribe } from '../../bolm-bridge';
import { nothing, text } from '../clean';
import { message } from '../entries';
import { type TalkAudioBridge, type TalkAudioEvents, talkAudioMessages } from './talk-audio';

export const catMessages = {
  ...talkAudioMessages,
  'cat:ready': message<void>(nothing),
  'cat:hits': message<unknown>(z.unknown()),
  'cat:click': message<void>(nothing),
  'cat:menu': message<void>(nothing),
  'cat:pick': message<string>(text),
  'cat:action': message<string>(text),
  'cat:drag': message<'start' | 'end'>(z.enum(['start', 'end']).catch('end')),
};

export interface CatEvents extends TalkAudioEvents {
  'cat:state': [state: unknown];
}

/** The cat page's `window.bolmCat`. */
export interface CatBridge extends TalkAudioBridge {
  ready(): void;
  onState(callback: (state: CatEvents['cat:state'][0]) => void): Unsubscribe;
  hits(rectangles: unknown): void;
  click(): void;
  menu(): void;
  pick(id: string): void;
  action(id: string): void;
  drag(phase: 'start' | 'end'): void;
}
