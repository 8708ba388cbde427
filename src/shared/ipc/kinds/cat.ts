import { z } from 'zod';
import type { Unsubscribe } from '../../bolm-bridge';
import { list, nothing, text } from '../clean';
import { message } from '../entries';
import { type TalkAudioBridge, type TalkAudioEvents, talkAudioMessages } from './talk-audio';

/** The data from which an agent's mascot is drawn. */
export interface CatLook {
  id: string;
  name: string;
  icon: string | null;
  avatar_color: string | null;
  /** Whether this is the guide, which always has the product's own mascot. */
  guide: boolean;
}

interface CatPick {
  id: string;
  label: string;
  sub: string | null;
  selected: boolean;
  /** Null for the entry that chooses the agent automatically. */
  look: CatLook | null;
}

/** Everything that the cat shows. */
export interface CatState {
  state: 'idle' | 'listening' | 'thinking' | 'talking' | 'error';
  /** The words recognised so far. */
  text?: string;
  /** Level of the microphone, from 0 to 1. */
  level?: number;
  error?: {
    text: string;
    actions: readonly { label: string; id: string }[];
    /** Label of the button that dismisses the error; missing if the error disappears by itself. */
    close?: string;
  };
  edge: 'left' | 'right';
  locale: 'de' | 'en';
  label: string;
  hint: string;
  /** Name of the agent that is spoken to, or that answers. */
  to: string;
  status?: string;
  /** The agent that is spoken to; null if it is chosen automatically. */
  target: CatLook | null;
  /** The list of agents to speak to; null while it is closed. */
  picker: { title: string; items: CatPick[] } | null;
  /** The pointer is over the cat. The page can't tell reliably, because its window mostly ignores the pointer. */
  hovered: boolean;
}

/** An area of the page that takes clicks. */
export interface CatRect {
  x: number;
  y: number;
  w: number;
  h: number;
}

const rect = z.object({ x: z.number(), y: z.number(), w: z.number(), h: z.number() });

export const catMessages = {
  ...talkAudioMessages,
  'cat:ready': message<void>(nothing),
  'cat:hits': message<CatRect[]>(list<CatRect>(rect).transform((areas) => areas.slice(0, 10))),
  'cat:click': message<void>(nothing),
  'cat:menu': message<void>(nothing),
  'cat:pick': message<string>(text),
  'cat:action': message<string>(text),
  'cat:drag': message<'start' | 'end'>(z.enum(['start', 'end']).catch('end')),
};

export interface CatEvents extends TalkAudioEvents {
  'cat:state': [state: CatState];
}

/** The cat page's `window.bolmCat`. */
export interface CatBridge extends TalkAudioBridge {
  ready(): void;
  onState(callback: (state: CatState) => void): Unsubscribe;
  hits(rectangles: CatRect[]): void;
  click(): void;
  menu(): void;
  pick(id: string): void;
  action(id: string): void;
  drag(phase: 'start' | 'end'): void;
}
