import { Checkbox } from 'bolm-ui/checkbox';
import { useState } from 'react';
import { translate } from '@/lib/texts/translate';
import type { RuntimeField } from '@/store/agents/runtimes';
import { ConfirmDialog } from '@/ui/confirm-dialog';
import { RUNTIME_WORDS } from './runtime-words';

interface DisconnectDialogProps {
  field: RuntimeField;
  busy: boolean;
  error: string | null;
  onClose: () => void;
  onConfirm: (purge: boolean) => void;
}

export function DisconnectDialog({ field, busy, error, onClose, onConfirm }: DisconnectDialogProps) {
  const words = RUNTIME_WORDS[field].disconnect;
  const [purge, setPurge] = useState(false);
  return (
    <ConfirmDialog
      mark="plug"
      title={translate(words.title)}
      confirm={translate('settings.claudeDisconnect')}
      busy={busy}
      error={error}
      onClose={onClose}
      onConfirm={() => onConfirm(purge)}
    >
      <p>{translate(words.text)}</p>
      <Checkbox
        className="rt-purge"
        checked={purge}
        disabled={busy}
        onChange={setPurge}
        sub={translate(words.purgeHint)}
      >
        {translate(words.purge)}
      </Checkbox>
    </ConfirmDialog>
  );
}
