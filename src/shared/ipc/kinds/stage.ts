import { z } from 'zod';
import type { Unsubscribe } from '../../bolm-bridge';
import { list, nothing } from '../clean';
import { message } from '../entries';

export const stageMessages = {
  'onscreen:ready': message<void>(nothing),
  'onscreen:reply': message<unknown>(z.unknown()),
  'onscreen:layout': message<unknown>(z.unknown()),
  'onscreen:drag': message<boolean>(z.boolean().catch(false)),
  'onscreen:hidden': message<string[]>(list<string>(z.string(), 20)),
};

export interface StageEvents {
  'onscreen:command': [command: unknown];
  'onscreen:clear': [what: { agentId: string | null; reason: string }];
  'onscreen:hide-all': [what: { reason: string }];
  'onscreen:dodge': [point: { x: number; y: number }];
}

/** The stage page's `window.bolmOnscreen`. */
export interface OnscreenBridge {
  ready(): void;
  onCommand(callback: (command: StageEvents['onscreen:command'][0]) => void): Unsubscribe;
  onClear(callback: (what: StageEvents['onscreen:clear'][0]) => void): Unsubscribe;
  onHideAll(callback: (what: StageEvents['onscreen:hide-all'][0]) => void): Unsubscribe;
  onDodge(callback: (point: StageEvents['onscreen:dodge'][0]) => void): Unsubscribe;
  reply(reply: unknown): void;
  layout(layout: unknown): void;
  drag(on: boolean): void;
  hidden(agentIds: unknown): void;
}
