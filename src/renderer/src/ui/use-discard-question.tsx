import { useEffect, useRef, useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { useHoldForEdits } from '@/store/session/session-end';
import { ConfirmDialog } from './confirm-dialog';
import { StillSavingQuestion } from './still-saving-question';
import { openSaveGuard } from './unsaved';

/**
 * Asks about unsaved edits before anything closes a dialog with a form, such as Escape or a link to another place.
 * During `saving`, such an action waits for the dialog to close, and asks only if the save fails or takes long.
 * With `isStored`, the page may close without a question, because the edits return when it is opened again.
 */
export function useDiscardQuestion(edited: boolean, saving = false, isStored = false) {
  const [held, setHeld] = useState<{ go: () => void } | null>(null);
  const latest = useRef({ edited, saving, held });
  latest.current = { edited, saving, held };
  const [guard] = useState(() => ({
    guard: (go: () => void) => (latest.current.edited || latest.current.saving ? setHeld({ go }) : go()),
    keep: () => setHeld(null),
    isStored,
  }));
  useEffect(() => {
    const end = openSaveGuard(guard);
    return () => {
      end();
      if (latest.current.saving) latest.current.held?.go();
    };
  }, [guard]);
  useHoldForEdits(edited && !isStored);
  const letGo = () => {
    latest.current = { edited: false, saving: false, held: null };
    setHeld(null);
    held?.go();
  };
  const question =
    held &&
    (saving ? (
      <StillSavingQuestion wish={held} onLeave={letGo} />
    ) : (
      <ConfirmDialog
        mark="edit"
        title={translate('edit.discardQ')}
        confirm={translate('edit.discard')}
        cancel={translate('edit.keep')}
        onClose={guard.keep}
        onConfirm={letGo}
      />
    ));
  return { leave: guard.guard, question };
}
