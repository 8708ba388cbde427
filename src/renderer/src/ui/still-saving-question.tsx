import { useEffect, useEffectEvent, useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { ConfirmDialog } from './confirm-dialog';

/** Most saving ends before anybody needs a question. */
const PATIENCE_MS = 1_000;

interface StillSavingQuestionProps {
  /** Who has turned to something else by then is asked nothing. */
  isAwaited: () => boolean;
  onWait: () => void;
  onLeave: () => void;
}

/** For whoever wants to leave what is being saved: the answer may never come. */
export function StillSavingQuestion({ isAwaited, onWait, onLeave }: StillSavingQuestionProps) {
  const [late, setLate] = useState(false);
  const ask = useEffectEvent(() => (isAwaited() ? setLate(true) : onWait()));
  useEffect(() => {
    const timer = setTimeout(() => ask(), PATIENCE_MS);
    return () => clearTimeout(timer);
  }, []);
  if (!late) return null;
  return (
    <ConfirmDialog
      mark="edit"
      title={translate('edit.saving')}
      confirm={translate('edit.leave')}
      cancel={translate('edit.wait')}
      onClose={onWait}
      onConfirm={onLeave}
    >
      {translate('edit.savingText')}
    </ConfirmDialog>
  );
}
