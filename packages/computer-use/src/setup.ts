import type { DownloadSaveRequest, DownloadSaveResult } from '@shared/bolm-bridge';
import type { z } from 'zod';
import type { Host } from './host';

export interface SettingsFile<Keys extends Record<string, z.ZodType>> {
  get<K extends keyof Keys & string>(key: K): z.infer<Keys[K]>;
  set<K extends keyof Keys & string>(
    key: K,
    value: z.infer<Keys[K]> | ((now: z.infer<Keys[K]>) => z.infer<Keys[K]>),
  ): void;
}

/** The functions and data that this package needs from the application around it. */
export interface Dependencies {
  host: Host;
  /** Opens a small file in the user-data folder. Each value is repaired by its schema when it is read. */
  settingsFile<Keys extends Record<string, z.ZodType>>(name: string, keys: Keys): SettingsFile<Keys>;
  isEnglish(): boolean;
  saveToDownloads(request: DownloadSaveRequest, method: 'auto'): Promise<DownloadSaveResult>;
  autoSaveAllowed(choice: { enabled: boolean; osAccess: string; level: string }): boolean;
  savedDeviceKind(platform: string): string;
  safeUploadPath(path: unknown): string | null;
  /** Moves push-to-talk's cat away from where an agent is about to act; resolves once it is out of the way. */
  catDodge(x: number, y: number): Promise<void>;
}

let configured: Dependencies | null = null;

export function configureBolmOs(given: Dependencies): void {
  configured = given;
}

export function dependencies(): Dependencies {
  if (!configured) throw new Error('configureBolmOs comes first');
  return configured;
}
