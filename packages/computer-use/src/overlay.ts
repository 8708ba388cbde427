import type { BrowserWindow } from 'electron';

export interface OverlayAccess {
  getBolmWindow(): BrowserWindow | null;
  revealBolm(): void;
  apiUrl: string;
  getToken(): string | null;
}

/** The activity capsule shows what agents do on this computer: nothing yet. */
export function configureOverlay(_access: OverlayAccess): void {}

export function registerOverlayIPC(): void {}
