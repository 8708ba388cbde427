import type { ComponentType } from 'react';
import type { ModuleCheck, ModuleRecord } from '@/lib/records/modules';
import type { GuardedAction } from './use-privacy-notice';

export interface LocalSetupProps {
  m: ModuleRecord;
  disabled: boolean;
  guard: (action: GuardedAction) => Promise<boolean>;
  onModule: (module: ModuleRecord, check: ModuleCheck | null) => void;
}

/**
 * Sets up a module that is reached through a program on this computer. As long as there is nothing here, such a module
 * is only offered to those who have connected it elsewhere.
 */
export const LocalSetup = null as ComponentType<LocalSetupProps> | null;

export const canBeSetUp = (module: ModuleRecord): boolean =>
  !module.local || module.connected || LocalSetup !== null;
