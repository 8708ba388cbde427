import type { Host } from '@shared/ipc/host';

/** The activity capsule shows what agents do on this computer: nothing yet. */
export function configureOverlay(_host: Host): void {}

export function registerOverlayIPC(): void {}

/** Moves the capsule away from where an agent is about to act; done once it has left. */
export async function overlayDodge(_x: number, _y: number): Promise<void> {}
