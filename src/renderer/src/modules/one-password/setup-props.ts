import type { ModuleCheck, ModuleRecord } from '@/lib/records/modules';
import type { GuardedAction } from '../use-privacy-notice';

export interface OnePasswordSetupProps {
  m: ModuleRecord;
  disabled: boolean;
  guard: (action: GuardedAction) => Promise<boolean>;
  /** Whether closing now would lose something. Stays the same function. */
  onTyped: (typed: boolean) => void;
  onModule: (module: ModuleRecord, check: ModuleCheck | null) => void;
}
