import type { CursorAction } from '@shared/ipc/kinds/cursors';
import { type Point, screen } from 'electron';
import { actingAgent } from './cursors/acting';
import { type Pointer, stepped } from './cursors/pointers';
import { closePointerWindows, drawPointers, pointerPageReady } from './cursors/windows';
import { overlayEvents } from './overlay';
import { dependencies } from './setup';

let pointers: readonly Pointer[] = [];

function show(next: readonly Pointer[]): void {
  if (next === pointers || (next.length === 0 && pointers.length === 0)) return;
  pointers = next;
  drawPointers(next);
}

export function registerCursorsIPC(): void {
  dependencies().host.listen('cursors:ready', (_nothing, { sender }) => pointerPageReady(sender));
  overlayEvents.on('ended', cursorsLeave);
  // When no agent is left, hide all pointers: a late step may have shown one again after its agent's `ended` event.
  overlayEvents.on('control', (control) => control ?? cursorsHide());
  overlayEvents.on('reset', cursorsHide);
  const displaysChanged = () => {
    show([]);
    closePointerWindows();
  };
  screen.on('display-added', displaysChanged);
  screen.on('display-removed', displaysChanged);
  screen.on('display-metrics-changed', displaysChanged);
}

/** Hides all pointers until the next step, so that their names don't cover a question to the person. */
export const cursorsHide = (): void => show([]);

export function cursorsLeave(agentId: string): void {
  if (pointers.some((each) => each.agentId === agentId))
    show(pointers.filter((each) => each.agentId !== agentId));
}

/** Shows the acting agent's step at this point of the screen; null for a step without one, such as typing. */
export function cursorsAct(action: CursorAction, at: Point | null): void {
  const { id, name = '' } = actingAgent.getStore() ?? {};
  if (id) show(stepped(pointers, { id, name }, action, at));
}
