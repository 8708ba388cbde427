/*
 * Confirms the deletion of a message or of a single sent file. Each dialog is controlled by its
 * subject: null renders nothing, so a caller can keep it mounted. The removal runs through
 * `useRequest`, which is given the text key for a failure.
 */
import type { Attachment, Message } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { removeMessage } from '@/store/conversations/messages';
import { removeSentAttachment } from '@/store/sending/attachments';
import { ConfirmDialog } from './confirm-dialog';
import { useRequest } from './use-request';

export function DeleteMessageDialog({ m, onClose }: { m: Message | null; onClose: () => void }) {
  // Must stay above the early return, because React needs the same hooks in each render.
  const { run } = useRequest('delete.messageFailed');
  if (!m) return null;
  return (
    <ConfirmDialog
      title={translate('delete.messageTitle')}
      confirm={translate('delete.action')}
      mark="trash"
      onClose={onClose}
      onConfirm={() =>
        run('delete', async () => {
          await removeMessage(m);
          // Reached only once the removal has succeeded, so a failure leaves the dialog open.
          onClose();
        })
      }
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
  const { run } = useRequest('delete.fileFailed');
  if (!file) return null;
  return (
    <ConfirmDialog
      title={translate('delete.fileTitle', { name: file.name })}
      confirm={translate('delete.action')}
      mark="trash"
      onClose={onClose}
      onConfirm={() =>
        run('delete', async () => {
          await removeSentAttachment(file.id, message);
          // The caller hears of the deletion before the dialog closes, and not at all if it
          // failed.
          onDeleted?.(file.id);
          onClose();
        })
      }
    >
      {translate('delete.fileBody')}
    </ConfirmDialog>
  );
}
