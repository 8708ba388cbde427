import { useEffect, useEffectEvent, useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { ConfirmDialog } from './confirm-dialog';

/** Most saving ends before anybody needs a question. */
const PATIENCE_MS = 1_000;

interface StillSavingQuestionProps {
  /** Another one is asked about anew. */
  wish?: object;
  /** Who has turned to something else by then is asked nothing. */
  isAwaited?: () => boolean;
  onWait?: () => void;
  onLeave: () => void;
}

/** For whoever wants to leave what is being saved: the answer may never come. */
export function StillSavingQuestion({ wish, isAwaited, onWait, onLeave }: StillSavingQuestionProps) {
  const [late, setLate] = useState(false);
  const wait = () => {
    setLate(false);
    onWait?.();
  };
  const ask = useEffectEvent(() => (isAwaited?.() === false ? wait() : setLate(true)));
  // biome-ignore lint/correctness/useExhaustiveDependencies: each wish has its own time
  useEffect(() => {
    const timer = setTimeout(() => ask(), PATIENCE_MS);
    return () => clearTimeout(timer);
  }, [wish]);
  if (!late) return null;
  return (
    <ConfirmDialog
      mark="edit"
      title={translate('edit.saving')}
      confirm={translate('edit.leave')}
      cancel={translate('edit.wait')}
      onClose={wait}
      onConfirm={onLeave}
    >
      {translate('edit.savingText')}
    </ConfirmDialog>
  );
}
