import type { CursorAction } from '@shared/ipc/kinds/cursors';
import { type Point, screen } from 'electron';
import { actingAgent } from './cursors/acting';
import { type Pointer, stepped } from './cursors/pointers';
import { closePointerWindows, drawPointers, pointerPageReady } from './cursors/windows';
import { overlayEvents } from './overlay';
import { surroundings } from './setup';

let pointers: readonly Pointer[] = [];

function show(next: readonly Pointer[]): void {
  if (next === pointers || (next.length === 0 && pointers.length === 0)) return;
  pointers = next;
  drawPointers(next);
}

export function registerCursorsIPC(): void {
  surroundings().host.listen('cursors:ready', (_nothing, { sender }) => pointerPageReady(sender));
  overlayEvents.on('ended', cursorsLeave);
  // A last step may come after its agent has ended.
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

/** Until the next step: no name beside a pointer may cover what the person reads. */
export const cursorsHide = (): void => show([]);

export function cursorsLeave(agentId: string): void {
  if (pointers.some((each) => each.agentId === agentId))
    show(pointers.filter((each) => each.agentId !== agentId));
}

/** What the acting agent does at a place on the screen; null when it acts without one, as by typing. */
export function cursorsAct(action: CursorAction, at: Point | null): void {
  const { id, name = '' } = actingAgent.getStore() ?? {};
  if (id) show(stepped(pointers, { id, name }, action, at));
}
