import { EventEmitter } from 'node:events';
import type { CapsuleRow } from '@shared/capsule/payload';
import type { CapsuleMode } from '@shared/capsule/shape';
import type { AgentProgress } from '@shared/capsule/step';
import type { Rectangle } from 'electron';
import type { ToolOutcome, ToolRequest } from './requests';
import { surroundings } from './setup';
import { noteStopped } from './stopped-runs';

export interface AgentLookSource {
  name: string;
  icon: string | null;
  avatar_color: string | null;
  /** The setup agent, which has the brand's look. */
  guide: boolean;
}

/** Who works on this computer now. */
export interface OverlayControl {
  /** At least one; the one with the latest step comes first. */
  agents: CapsuleRow[];
  mode: CapsuleMode;
  /** Some of them show something on the stage. */
  canHideHints: boolean;
}

interface OverlayEvents {
  /** Null when nobody is left. The same as `overlayControl` answers from now on. */
  control: [control: OverlayControl | null];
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

/** Null while no agent works here; `overlayEvents` tells of every change as `control`. */
export const overlayControl = (): OverlayControl | null => null;

/** The same as Stop on the agent's row; done once the row shows how it went. */
export async function overlayStop(_agentId: string): Promise<void> {}

export function overlaySetMode(_mode: CapsuleMode): void {}

/** Hides all agents' hints until they have left this computer. */
export const overlayHideHints = (): void => void overlayEvents.emit('hide-hints');

/** The capsule stands at its home at the top of the screen, where the island may be too. */
export const overlayDocked = (): boolean => false;

/** Where the capsule can be seen now, in screen points. */
export const overlayRect = (): Rectangle | null => null;

export const overlayLook = (_agentId: string): AgentLookSource | null => null;

/** Nobody works on this computer any more, as after a sign-out. */
export function overlayReset(): void {
  overlayEvents.emit('reset');
}
