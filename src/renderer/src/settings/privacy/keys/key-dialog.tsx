/*
 * Lets a person change the kind and the placeholder of one pseudonym. `WordDialog` holds the form,
 * and `keyPatch` reduces its values to the fields that differ from the entry. The same patch
 * decides whether saving is possible and what is sent.
 */
import { toApiError } from '@/lib/api/api-error';
import type { PseudonymKey } from '@/lib/records/pseudonyms';
import { translate } from '@/lib/texts/translate';
import { errorText } from '@/ui/errors';
import { PSEUDO_KEY_PATTERN, PSEUDO_KEY_TYPES, pseudoKeyTypeLabel } from '../vocabulary';
import { WordDialog } from '../word-dialog';
import { type KeyType, keyPatch, keyTypeOf } from './key-rules';

const KEY_MAX = 12;

function describeFailure(failure: unknown): string {
  // Only a conflict and a rejected value get texts of their own, because the person can correct
  // both in the dialog.
  const { status } = toApiError(failure);
  if (status === 409) return translate('privacy.keyTaken');
  return status === 400 ? translate('privacy.keyInvalid') : errorText(failure);
}

interface PseudonymEditDialogProps {
  entry: PseudonymKey;
  onSave: (patch: ReturnType<typeof keyPatch>) => Promise<void>;
  onClose: () => void;
}

/**
 * An unchanged placeholder passes the check even if it doesn't match the pattern, so the kind of
 * such an entry can still be changed.
 */
export const PseudonymEditDialog = ({ entry, onSave, onClose }: PseudonymEditDialogProps) => (
  <WordDialog<KeyType>
    title={translate('privacy.keyEditTitle')}
    description={entry.value}
    types={PSEUDO_KEY_TYPES.map((value) => ({ value, label: pseudoKeyTypeLabel(value) }))}
    start={{ type: keyTypeOf(entry), text: entry.placeholder }}
    field={translate('privacy.keyField')}
    maxLength={KEY_MAX}
    mono
    canSave={({ type, text }) => Object.keys(keyPatch(entry, type, text)).length > 0}
    check={({ text }) =>
      text === entry.placeholder || PSEUDO_KEY_PATTERN.test(text) ? null : translate('privacy.keyInvalid')
    }
    describe={describeFailure}
    onSave={({ type, text }) => onSave(keyPatch(entry, type, text))}
    onClose={onClose}
  />
);
