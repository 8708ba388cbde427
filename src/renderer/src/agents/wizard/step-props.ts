import type { WizardDraft, WizardStep } from './draft';
import type { OfferedModule } from './offered-modules';

/** The props of every step of the wizard. */
export interface StepProps {
  draft: WizardDraft;
  change: (patch: Partial<WizardDraft>) => void;
  /** The agent's name for use in a sentence, or a general word if it has none yet. */
  name: string;
}

export interface ModulesProps extends StepProps {
  /** The modules on offer; null while they load. */
  modules: readonly OfferedModule[] | null;
}

export interface SummaryProps extends ModulesProps {
  creating: boolean;
  failure: string | null;
  onRetry: () => void;
  onOpen: (step: WizardStep) => void;
}
