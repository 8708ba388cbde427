import type { WizardDraft, WizardStep } from './draft';
import type { OfferedModule } from './offered-modules';

/** What every page of the wizard gets. */
export interface StepProps {
  draft: WizardDraft;
  change: (patch: Partial<WizardDraft>) => void;
  /** The agent's name in a sentence. */
  name: string;
}

export interface ModulesProps extends StepProps {
  /** Null while they are on their way. */
  modules: readonly OfferedModule[] | null;
}

export interface SummaryProps extends ModulesProps {
  creating: boolean;
  failure: string | null;
  onRetry: () => void;
  onOpen: (step: WizardStep) => void;
}
