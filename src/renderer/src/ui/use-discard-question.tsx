import { useEffect, useRef, useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { ConfirmDialog } from './confirm-dialog';
import { StillSavingQuestion } from './still-saving-question';
import { openSaveGuard } from './unsaved';

/**
 * For a dialog with a form: whatever would close it asks about what was written, be it Escape, a press beside it or a
 * link that leads elsewhere. While it is `saving` the person's wish waits, and follows once the dialog has closed, or is
 * asked about when that takes long or has failed. What `isStored` may end with the page.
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
