/*
 * Maps each kind of mascot to its text key; a kind without an entry is a type error.
 */
import type { CritterKind } from 'bolm-ui/critter/look';
import type { TextKey } from '@/lib/texts/translate';
import './texts';

export const KIND_NAMES: Record<CritterKind, TextKey> = {
  cat: 'wizard.look.cat',
  devil: 'wizard.look.devil',
  bunny: 'wizard.look.bunny',
};
