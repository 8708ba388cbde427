/*
 * Adds a term or edits an existing one, depending on whether `term` is null. `WordDialog` holds
 * the type and text and passes them to the checks, to the submit handler and to the `TermTest`
 * preview below the field. A new term only needs some text, while an existing one must differ in
 * type or text before it can be saved. Duplicates are caught here against `terms`, and a conflict
 * reported by the service gets the same message through `describeWordFailure`.
 */
import type { CustomTerm } from '@/lib/records/pseudonyms';
import { translate } from '@/lib/texts/translate';
import { entityTypeLabel } from '@/rich-text/entity-type-label';
import { ENTITY_TYPES, type EntityType, entityType } from '@/rules/entity-types';
import { WordDialog } from '../word-dialog';
import { describeWordFailure } from './failure';
import { TermTest } from './term-test';

const TERM_MAX = 200;

interface PrivacyTermDialogProps {
  /** Null for a new term. */
  term: CustomTerm | null;
  terms: readonly CustomTerm[];
  onClose: () => void;
  onSubmit: (value: string, type: EntityType) => Promise<void>;
}

export function PrivacyTermDialog({ term, terms, onClose, onSubmit }: PrivacyTermDialogProps) {
  // Ignores case, so 'kranich' is taken once 'Kranich' is listed. The edited term is left out by
  // object identity, so `term` has to be an element of `terms`; its own spelling can then change
  // from 'Kranich' to 'KRANICH'.
  const isTaken = (value: string) =>
    terms.some((each) => each !== term && each.entity_value.toLowerCase() === value.toLowerCase());
  return (
    <WordDialog<EntityType>
      title={translate(term ? 'privacy.termEditTitle' : 'privacy.termAdd')}
      types={ENTITY_TYPES.map((value) => ({ value, label: entityTypeLabel(value) }))}
      start={{ type: term ? entityType(term.entity_type) : 'PER', text: term?.entity_value ?? '' }}
      field={translate('privacy.termField')}
      placeholder={(type) => translate(`privacy.placeholder.${type}`)}
      maxLength={TERM_MAX}
      submit={term ? undefined : translate('privacy.add')}
      canSave={({ type, text }) =>
        text !== '' && (!term || type !== term.entity_type || text !== term.entity_value)
      }
      check={({ text }) => (isTaken(text) ? translate('privacy.termExists') : null)}
      describe={describeWordFailure}
      onSave={({ type, text }) => onSubmit(text, type)}
      onClose={onClose}
    >
      {({ type, text }) => <TermTest term={text} type={type} />}
    </WordDialog>
  );
}
