import type { TextKey } from '@/lib/texts/translate';

/** What a person can decide about a change that an agent made, or would like to make, to its own instructions. */
export type InstructionAction = 'accept' | 'reject' | 'revert';

export const INSTRUCTION_ACTION_KEYS: Record<InstructionAction, TextKey> = {
  revert: 'selfEdit.revert',
  accept: 'selfEdit.accept',
  reject: 'selfEdit.reject',
};
