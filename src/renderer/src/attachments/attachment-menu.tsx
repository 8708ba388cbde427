/*
 * Shows the menu for one attached file at a given point. Opening and deleting are left to the
 * caller through callbacks, while downloading and revealing the file start right here. Revealing
 * is offered only where `canRevealAttachment` allows it.
 */
import { MenuAt, MenuItem, MenuSeparator } from 'bolm-ui/menu';
import type { Attachment, Message } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { canDeleteMessage } from '@/rules/message-rules';
import { canRevealAttachment } from '@/store/sending/attachments';
import { useViewerContext } from '@/ui/viewer-context';
import { revealAttachmentWithToast, saveWithToast } from './file-actions';
import { revealLabel } from './file-rules';

interface AttachmentMenuProps {
  at: { x: number; y: number };
  file: Attachment;
  /** Undefined while the message is still being sent. Its files can't be deleted then. */
  message: Message | undefined;
  onOpen: () => void;
  /**
   * Can be called only for a message that the viewer may delete, as the item is missing otherwise.
   */
  onDelete: () => void;
  onClose: () => void;
}

export function AttachmentMenu({ at, file, message, onOpen, onDelete, onClose }: AttachmentMenuProps) {
  // The right to delete a file is that of its whole message, and it depends on who is looking.
  const viewer = useViewerContext();
  // Changes only the icon and the text of the first item; pictures and other files both call
  // `onOpen`.
  const picture = file.kind === 'image';
  return (
    <MenuAt x={at.x} y={at.y} onClose={onClose} label={file.name}>
      <MenuItem icon={picture ? 'image' : 'eye'} onSelect={onOpen}>
        {translate(picture ? 'attach.openImage' : 'attach.preview')}
      </MenuItem>
      <MenuItem icon="download" onSelect={() => void saveWithToast(file)}>
        {translate('attach.download')}
      </MenuItem>
      {canRevealAttachment() && (
        <MenuItem icon="folder" onSelect={() => void revealAttachmentWithToast(file)}>
          {revealLabel()}
        </MenuItem>
      )}
      {message && canDeleteMessage(message, viewer) && (
        <>
          <MenuSeparator />
          <MenuItem icon="trash" tone="danger" onSelect={onDelete}>
            {translate('delete.action')}
          </MenuItem>
        </>
      )}
    </MenuAt>
  );
}
