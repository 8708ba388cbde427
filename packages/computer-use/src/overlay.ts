import type { Host } from '@shared/ipc/host';
import type { ToolOutcome, ToolRequest } from './requests';
import { surroundings } from './setup';
import { noteStopped } from './stopped-runs';

/** The activity capsule shows what agents do on this computer: nothing yet. */
export function configureOverlay(_host: Host): void {}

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

export function overlayReset(): void {}
