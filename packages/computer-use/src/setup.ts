import type { DownloadSaveRequest, DownloadSaveResult } from '@shared/bolm-bridge';
import type { Host } from '@shared/ipc/host';

/** What this package uses of the application around it. */
export interface Surroundings {
  host: Host;
  t(key: string, vars?: Record<string, unknown>): string;
  isEnglish(): boolean;
  saveToDownloads(request: DownloadSaveRequest, method: 'auto'): Promise<DownloadSaveResult>;
  autoSaveAllowed(choice: { enabled: boolean; osAccess: string; level: string }): boolean;
  savedDeviceKind(platform: string): string;
  safeUploadPath(path: unknown): string | null;
  /** Hides the cat briefly when an agent clicks where it sits. */
  catDodge(): void;
}

let configured: Surroundings | null = null;

export function configureBolmOs(surroundings: Surroundings): void {
  configured = surroundings;
}

export function surroundings(): Surroundings {
  if (!configured) throw new Error('configureBolmOs comes first');
  return configured;
}
