import { useState } from 'react';
import type { FileItem } from '@/lib/records/files';
import { translate } from '@/lib/texts/translate';
import { removeSentAttachment } from '@/store/attachments';
import { ConfirmDialog } from '@/ui/confirm-dialog';
import { errorText } from '@/ui/errors';
import type { FileActions } from './use-file-actions';

interface FilesDeleteDialogProps {
  actions: FileActions;
  onDeleted?: (file: FileItem) => void;
}

export function FilesDeleteDialog({ actions, onDeleted }: FilesDeleteDialogProps) {
  const { deleting: file, stopDeleting } = actions;
  const [busy, setBusy] = useState(false);
  const [error, setError] = useState<string | null>(null);
  if (!file) return null;

  const close = () => {
    setError(null);
    stopDeleting();
  };
  const remove = async () => {
    setBusy(true);
    setError(null);
    try {
      await removeSentAttachment(file.id);
      close();
      onDeleted?.(file);
    } catch (failure) {
      setError(errorText(failure));
    } finally {
      setBusy(false);
    }
  };
  return (
    <ConfirmDialog
      mark="trash"
      title={translate('delete.fileTitle', { name: file.name })}
      confirm={translate('arf.deleteConfirm')}
      busy={busy}
      error={error}
      onClose={close}
      onConfirm={() => void remove()}
    >
      {translate('delete.fileBody')}
    </ConfirmDialog>
  );
}
