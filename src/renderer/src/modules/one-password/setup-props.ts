import type { ModuleCheck, ModuleRecord } from '@/lib/records/modules';
import type { GuardedAction } from '../use-privacy-notice';

export interface OnePasswordSetupProps {
  m: ModuleRecord;
  disabled: boolean;
  guard: (action: GuardedAction) => Promise<boolean>;
  /** Reports whether closing the dialog would lose an entry. Must be the same function in every render. */
  onTyped: (typed: boolean) => void;
  onModule: (module: ModuleRecord, check: ModuleCheck | null) => void;
}
