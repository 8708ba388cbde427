/*
 * Edits one term that is excluded from pseudonymisation. `WordDialog` holds the input, and
 * `patchOf` turns it into the fields that differ from `item`. The same patch decides whether
 * saving is possible and what is passed to `onSave`, so the two can't disagree.
 */
import type { PseudoException } from '@/lib/records/pseudonyms';
import { translate } from '@/lib/texts/translate';
import { EXCEPTION_KINDS } from '../vocabulary';
import { type Word, WordDialog } from '../word-dialog';
import { describeWordFailure } from './failure';

type Kind = (typeof EXCEPTION_KINDS)[number];
type Patch = Partial<Pick<PseudoException, 'term' | 'label'>>;

const TERM_MAX = 120;

interface PseudoExceptionDialogProps {
  item: PseudoException;
  onSave: (patch: Patch) => Promise<void>;
  onClose: () => void;
}

export function PseudoExceptionDialog({ item, onSave, onClose }: PseudoExceptionDialogProps) {
  // A missing label counts as 'PER', which is also what the dialog starts with. For the term
  // 'Otter' without a label, an untouched dialog gives `{}` and can't be saved, while changing the
  // text to 'Kranich' gives `{ term: 'Kranich' }`. Spreading `false` or an empty string adds no
  // field.
  const patchOf = ({ type, text }: Word<Kind>): Patch => ({
    ...(text && text !== item.term && { term: text }),
    ...(type !== (item.label ?? 'PER') && { label: type }),
  });
  return (
    <WordDialog<Kind>
      title={translate('privacy.exceptionEditTitle')}
      types={EXCEPTION_KINDS.map((value) => ({
        value,
        label: translate(`privacy.exceptionKind.${value}`),
      }))}
      start={{ type: EXCEPTION_KINDS.find((kind) => kind === item.label) ?? 'PER', text: item.term }}
      field={translate('privacy.exceptionField')}
      maxLength={TERM_MAX}
      canSave={(word) => word.text !== '' && Object.keys(patchOf(word)).length > 0}
      describe={describeWordFailure}
      onSave={(word) => onSave(patchOf(word))}
      onClose={onClose}
    />
  );
}
