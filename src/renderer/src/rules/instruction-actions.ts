import type { TextKey } from '@/lib/texts/translate';

/** A person's decision about a change that an agent made, or proposes, to its own instructions. */
export type InstructionAction = 'accept' | 'reject' | 'revert';

export const INSTRUCTION_ACTION_KEYS: Record<InstructionAction, TextKey> = {
  revert: 'selfEdit.revert',
  accept: 'selfEdit.accept',
  reject: 'selfEdit.reject',
};
