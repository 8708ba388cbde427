import type { Host } from '@shared/ipc/host';

/** The activity capsule shows what agents do on this computer: nothing yet. */
export function configureOverlay(_host: Host): void {}

export function registerOverlayIPC(): void {}
