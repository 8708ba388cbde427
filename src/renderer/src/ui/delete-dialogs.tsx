import { showToast } from 'bolm-ui/toast';
import { useState } from 'react';
import type { Attachment, Message } from '@/lib/records/messages';
import { type TextKey, translate } from '@/lib/texts/translate';
import { removeSentAttachment } from '@/store/attachments';
import { removeMessage } from '@/store/messages';
import { ConfirmDialog } from './confirm-dialog';
import { errorText } from './errors';

/** Runs a deletion; the dialog stays open when it fails. */
function useDeletion(failedKey: TextKey) {
  const [busy, setBusy] = useState(false);
  const run = async (remove: () => Promise<unknown>, done: () => void) => {
    setBusy(true);
    try {
      await remove();
      done();
    } catch (failure) {
      showToast({ title: translate(failedKey), description: errorText(failure), tone: 'error' });
    } finally {
      setBusy(false);
    }
  };
  return { busy, run };
}

export function DeleteMessageDialog({ m, onClose }: { m: Message | null; onClose: () => void }) {
  const { busy, run } = useDeletion('delete.messageFailed');
  if (!m) return null;
  return (
    <ConfirmDialog
      title={translate('delete.messageTitle')}
      confirm={translate('delete.action')}
      mark="trash"
      busy={busy}
      onClose={onClose}
      onConfirm={() => void run(() => removeMessage(m), onClose)}
    >
      {translate('delete.messageBody')}
    </ConfirmDialog>
  );
}

interface DeleteFileDialogProps {
  file: Attachment | null;
  message: Message;
  onClose: () => void;
  onDeleted?: (attachmentId: string) => void;
}

export function DeleteFileDialog({ file, message, onClose, onDeleted }: DeleteFileDialogProps) {
  const { busy, run } = useDeletion('delete.fileFailed');
  if (!file) return null;
  return (
    <ConfirmDialog
      title={translate('delete.fileTitle', { name: file.name })}
      confirm={translate('delete.action')}
      mark="trash"
      busy={busy}
      onClose={onClose}
      onConfirm={() =>
        void run(
          () => removeSentAttachment(file.id, message),
          () => {
            onDeleted?.(file.id);
            onClose();
          },
        )
      }
    >
      {translate('delete.fileBody')}
    </ConfirmDialog>
  );
}
