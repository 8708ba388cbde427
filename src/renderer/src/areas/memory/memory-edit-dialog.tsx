/*
 * Dialog to create a memory or edit an existing one. The form hook holds the values and sends
 * them, the attempt hook tracks whether a save is running and how it failed, and a third hook asks
 * before edits are thrown away. An error about the name appears at its field, any other in a
 * banner.
 */
import { Button } from 'bolm-ui/button';
import type { MemoryEntry } from '@/lib/records/memories';
import { translate } from '@/lib/texts/translate';
import { AreaDialog } from '@/ui/area/area-dialog';
import { ErrorBanner } from '@/ui/error-banner';
import { useAttempt } from '@/ui/use-attempt';
import { useDiscardQuestion } from '@/ui/use-discard-question';
import { MemoryFields } from './memory-fields';
import type { MemoryFormValues } from './memory-form';
import { useMemoryForm } from './use-memory-form';

interface MemoryEditDialogProps {
  /**
   * Without an entry, the dialog creates a new memory.
   */
  entry?: MemoryEntry;
  onClose: () => void;
  /** Called with the name of the saved entry. */
  onSaved: (name: string) => void | Promise<void>;
}

export function MemoryEditDialog({ entry, onClose, onSaved }: MemoryEditDialogProps) {
  const { values, count, complete, nameError, set, save: send } = useMemoryForm(entry);
  const { busy, error, setError, attempt } = useAttempt((failure) => (failure as Error).message, values.name);
  const edited = count > 0;
  // An untouched form can't be saved: while `count` is 0, `ready` is false even if the fields are
  // filled.
  const ready = complete && !nameError && edited;
  const { leave, question } = useDiscardQuestion(edited, busy);

  // Enter in a field also leads here, past the disabled button, hence the check.
  const save = () => {
    if (!ready) return;
    attempt(async () => {
      // onSaved runs only if sending succeeded. It is awaited within the attempt, so the attempt
      // lasts until the caller has finished its own work, such as a reload.
      await send();
      await onSaved(values.name.trim());
    });
  };
  const edit = (patch: Partial<MemoryFormValues>) => {
    // Ignore edits while saving: the dialog closes afterwards, and they would be lost.
    if (busy) return;
    // The error was about the old name.
    if (nameError && patch.name !== undefined) setError('');
    set(patch);
  };
  const title = entry
    ? translate('memory.net.editTitle', { name: entry.name })
    : translate('memory.newTitle');
  // Closing the dialog does nothing during a save, and otherwise goes through `leave`, which knows
  // whether there are edits. The cancel button states the intent clearly enough and closes
  // directly.
  return (
    <AreaDialog
      label={title}
      title={title}
      asks
      onClose={() => busy || leave(onClose)}
      foot={
        <>
          {!complete && <span className="bw-hint mem-required">{translate('memory.required')}</span>}
          <Button variant="ghost" disabled={busy} onClick={onClose}>
            {translate('cancel')}
          </Button>
          <Button variant="primary" disabled={!ready} loading={busy} onClick={save}>
            {translate('save')}
          </Button>
        </>
      }
    >
      <MemoryFields values={values} set={edit} nameError={nameError} onEnter={save} />
      {!nameError && <ErrorBanner>{error}</ErrorBanner>}
      {question}
    </AreaDialog>
  );
}
