import { EventEmitter } from 'node:events';
import type { Rectangle } from 'electron';
import type { ToolOutcome, ToolRequest } from './requests';
import { surroundings } from './setup';
import { noteStopped } from './stopped-runs';

/** The second line of an agent's row. */
export interface AgentProgress {
  /** From 0 to 1; null when nobody knows how far it is. */
  value: number | null;
  label?: string;
}

export interface AgentLookSource {
  name: string;
  icon: string | null;
  avatar_color: string | null;
  /** The setup agent, which has the brand's look. */
  guide: boolean;
}

interface OverlayEvents {
  /** The agent no longer works on this computer. */
  ended: [agentId: string];
  'hide-hints': [];
  'voice-stop': [];
  'voice-expanded': [open: boolean];
  reset: [];
}

export const overlayEvents = new EventEmitter<OverlayEvents>();

export function registerOverlayIPC(): void {
  // A run that the person stops anywhere is over here too, whatever still waits for an answer.
  surroundings().host.listen('bolm:overlay-run', ({ agentId, runId, status }) => {
    if (status === 'stopped') noteStopped(agentId, runId);
  });
}

/** An agent waits for the person or acts; `counted` when that is a step of its own. */
export function overlayActivity(_request: ToolRequest, _phase: 'approval' | 'run', _counted = true): void {}

/** The agent asks for a smaller or larger capsule. */
export const overlayCommand = (_request: ToolRequest): ToolOutcome => ({
  error: 'Die Anzeige am Bildschirm gibt es auf diesem Gerät nicht. Nicht erneut versuchen.',
});

/** Moves the capsule away from where an agent is about to act; done once it has left. */
export async function overlayDodge(_x: number, _y: number): Promise<void> {}

export function overlaySetProgress(_agentId: string, _progress: AgentProgress | null): void {}

/** Which agents show something on the stage: the person can hide it from the capsule. */
export function overlaySetHinting(_agentIds: readonly string[]): void {}

/** Where the capsule can be seen now, in screen points. */
export const overlayRect = (): Rectangle | null => null;

export const overlayLook = (_agentId: string): AgentLookSource | null => null;

/** Nobody works on this computer any more, as after a sign-out. */
export function overlayReset(): void {
  overlayEvents.emit('reset');
}
