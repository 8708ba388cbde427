/*
 * Shows a dialog for editing one text and its kind, while the caller decides what is valid and how
 * it is stored. The fields start from the given word, and each render builds a trimmed word from
 * them, which canSave, check, the content below the fields and onSave all receive. Saving runs
 * canSave first, then the optional check, then the request, and closes the dialog only after the
 * request has succeeded.
 */
import { Button } from 'bolm-ui/button';
import { Select, type SelectOption } from 'bolm-ui/select';
import { TextField } from 'bolm-ui/text-field';
import { type ReactNode, useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { SettingsDialog } from '@/ui/settings-controls';
import { useAttempt } from '@/ui/use-attempt';
import { useDiscardQuestion } from '@/ui/use-discard-question';

export interface Word<Type extends string> {
  type: Type;
  text: string;
}

interface WordDialogProps<Type extends string> {
  title: string;
  description?: string;
  types: readonly SelectOption<Type>[];
  start: Word<Type>;
  /** The label of the text field. */
  field: string;
  placeholder?: (type: Type) => string;
  maxLength: number;
  mono?: boolean;
  submit?: string;
  canSave: (word: Word<Type>) => boolean;
  /** Returns a problem that can be found without a request, or null. */
  check?: (word: Word<Type>) => string | null;
  describe: (failure: unknown) => string;
  /** Shown below the fields. */
  children?: (word: Word<Type>) => ReactNode;
  onSave: (word: Word<Type>) => Promise<void>;
  onClose: () => void;
}

/** Edits a word and its kind: an organisation's own term, an excluded value or a placeholder. */
export function WordDialog<Type extends string>(props: WordDialogProps<Type>) {
  const { title, description, types, start, field, placeholder, maxLength, mono, submit, children } = props;
  const { canSave, check, describe, onSave, onClose } = props;
  // The start word is read only on the first render. A caller that wants to edit another word has
  // to mount a new dialog, for example with a different key.
  const [type, setType] = useState(start.type);
  const [text, setText] = useState(start.text);
  const { busy, error, setError, attempt } = useAttempt(describe, title);
  const word = { type, text: text.trim() };
  // The comparison uses the trimmed text, so typing " Acme " over "Acme" doesn't count as a
  // change. It also expects start.text to be trimmed already, or an untouched dialog would count
  // as changed.
  const { leave, question } = useDiscardQuestion(word.text !== start.text || type !== start.type, busy);
  const ready = canSave(word) && !busy;

  const save = () => {
    // Enter in the text field calls save directly and bypasses the disabled button, so the
    // condition is needed here too.
    if (!ready) return;
    const problem = check?.(word);
    if (problem) return setError(problem);
    // If onSave rejects, onClose is skipped and the dialog keeps what was typed for another try.
    attempt(async () => {
      await onSave(word);
      onClose();
    });
  };
  return (
    <SettingsDialog
      title={title}
      asks
      onClose={() => busy || leave(onClose)}
      footer={
        <>
          <Button variant="ghost" disabled={busy} onClick={onClose}>
            {translate('cancel')}
          </Button>
          <Button variant="primary" disabled={!ready} loading={busy} onClick={save}>
            {submit ?? translate('save')}
          </Button>
        </>
      }
    >
      <div className="privacy-word">
        {description && <p className="d1s-note">{description}</p>}
        <Select
          label={translate('privacy.type')}
          value={type}
          options={types}
          onChange={(next) => {
            setType(next);
            setError('');
          }}
        />
        <TextField
          label={field}
          data-autofocus
          autoComplete="off"
          spellCheck={false}
          value={text}
          maxLength={maxLength}
          mono={mono}
          placeholder={placeholder?.(type)}
          error={error}
          onChange={(event) => {
            // Ignoring input during a request keeps the field equal to the word that is being
            // saved.
            if (busy) return;
            setText(event.target.value);
            setError('');
          }}
          onKeyDown={(event) => {
            if (event.key !== 'Enter') return;
            // Stops the browser's own reaction to Enter, such as submitting a surrounding form.
            event.preventDefault();
            save();
          }}
        />
        {children?.(word)}
        {question}
      </div>
    </SettingsDialog>
  );
}
