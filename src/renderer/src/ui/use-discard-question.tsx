import { useEffect, useRef, useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { ConfirmDialog } from './confirm-dialog';
import { openSaveGuard } from './unsaved';

/**
 * For a dialog with a form: whatever would close it asks about what was written, be it Escape, a press beside it or a
 * link that leads elsewhere.
 */
export function useDiscardQuestion(edited: boolean) {
  const [held, setHeld] = useState<{ go: () => void } | null>(null);
  const hasEdits = useRef(edited);
  hasEdits.current = edited;
  const [guard] = useState(() => ({
    guard: (go: () => void) => (hasEdits.current ? setHeld({ go }) : go()),
    keep: () => setHeld(null),
  }));
  useEffect(() => openSaveGuard(guard), [guard]);
  const question = held && (
    <ConfirmDialog
      mark="edit"
      title={translate('edit.discardQ')}
      confirm={translate('edit.discard')}
      cancel={translate('edit.keep')}
      onClose={guard.keep}
      onConfirm={() => {
        hasEdits.current = false;
        setHeld(null);
        held.go();
      }}
    />
  );
  return { leave: guard.guard, question };
}
