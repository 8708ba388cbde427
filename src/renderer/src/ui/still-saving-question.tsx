import { useEffect, useEffectEvent, useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { ConfirmDialog } from './confirm-dialog';

/** The question only appears after this time, because most saves finish earlier. */
const PATIENCE_MS = 1_000;

interface StillSavingQuestionProps {
  /** The action that the person wants. A new one restarts the waiting time. */
  wish?: object;
  /** If this returns false, the person has turned to something else and isn't asked. */
  isAwaited?: () => boolean;
  onWait?: () => void;
  onLeave: () => void;
}

/** Asks whether to leave something that is still being saved, because the save may never finish. */
export function StillSavingQuestion({ wish, isAwaited, onWait, onLeave }: StillSavingQuestionProps) {
  const [late, setLate] = useState(false);
  const wait = () => {
    setLate(false);
    onWait?.();
  };
  const ask = useEffectEvent(() => (isAwaited?.() === false ? wait() : setLate(true)));
  // biome-ignore lint/correctness/useExhaustiveDependencies: each new action restarts the waiting time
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
