/*
 * Asks for confirmation before a sent file is deleted, and renders nothing while no file is
 * waiting for it.
 */
import type { FileItem } from '@/lib/records/files';
import { translate } from '@/lib/texts/translate';
import { removeSentAttachment } from '@/store/sending/attachments';
import { ConfirmDialog } from '@/ui/confirm-dialog';
import { useAttempt } from '@/ui/use-attempt';
import type { FileActions } from './use-file-actions';

interface FilesDeleteDialogProps {
  actions: FileActions;
  onDeleted?: (file: FileItem) => void;
}

export function FilesDeleteDialog({ actions, onDeleted }: FilesDeleteDialogProps) {
  const { deleting: file, stopDeleting } = actions;
  const { error, setError, attempt } = useAttempt();
  // Must stay below the hooks, which have to run on each render, with or without a file.
  if (!file) return null;

  const close = () => {
    setError('');
    stopDeleting();
  };
  const remove = async () => {
    // If this rejects, the lines below don't run, so the file stays pending and the list's owner
    // isn't told of a deletion.
    await removeSentAttachment(file.id);
    close();
    onDeleted?.(file);
  };
  return (
    <ConfirmDialog
      mark="trash"
      title={translate('delete.fileTitle', { name: file.name })}
      confirm={translate('arf.deleteConfirm')}
      error={error}
      onClose={close}
      onConfirm={() => attempt(remove)}
    >
      {translate('delete.fileBody')}
    </ConfirmDialog>
  );
}
