import type { DownloadSaveRequest, DownloadSaveResult } from '@shared/bolm-bridge';
import type { Host } from '@shared/ipc/host';
import type { z } from 'zod';

export interface SettingsFile<Keys extends Record<string, z.ZodType>> {
  get<K extends keyof Keys & string>(key: K): z.infer<Keys[K]>;
  set<K extends keyof Keys & string>(key: K, value: z.infer<Keys[K]>): void;
}

/** What this package uses of the application around it. */
export interface Surroundings {
  host: Host;
  /** A small file in the user-data folder, each key repaired by its schema when it is read. */
  settingsFile<Keys extends Record<string, z.ZodType>>(name: string, keys: Keys): SettingsFile<Keys>;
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
