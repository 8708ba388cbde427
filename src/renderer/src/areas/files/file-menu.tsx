/*
 * Lists what can be done with a file, and tells beforehand whether a menu is worth showing. The
 * entries depend on the file and on the abilities in `actions`, which also does most of the work.
 * The conditions in `hasFileMenu` and `FileMenu` have to change together, or a button could open a
 * menu without the expected entries.
 */
import { MenuItem, MenuSeparator } from 'bolm-ui/menu';
import { revealAttachmentWithToast } from '@/attachments/file-actions';
import { revealLabel } from '@/attachments/file-rules';
import type { FileItem } from '@/lib/records/files';
import { translate } from '@/lib/texts/translate';
import { jumpTarget } from './file-facts';
import type { FileActions } from './use-file-actions';

/** Whether the menu has entries besides those that also have their own buttons (go to the message, save). */
export const hasFileMenu = (file: FileItem, { canShare, canReveal, canRemove }: FileActions): boolean =>
  (Boolean(file.url) && (canShare || canReveal)) || canRemove(file);

interface FileMenuProps {
  file: FileItem;
  actions: FileActions;
  /**
   * Adds the preview entry. The preview panel omits it, since the file is already open there.
   */
  onOpen?: () => void;
}

/**
 * Saving, revealing and sharing need a URL, but removing doesn't: a file without one can still
 * have a menu that offers deletion.
 */
export function FileMenu({ file, actions, onOpen }: FileMenuProps) {
  const { name, url } = file;
  return (
    <>
      {onOpen && (
        <MenuItem icon="eye" onSelect={onOpen}>
          {translate('arf.preview')}
        </MenuItem>
      )}
      {jumpTarget(file) && (
        <MenuItem icon="reply" onSelect={() => actions.go(file)}>
          {translate('files.goTo')}
        </MenuItem>
      )}
      {url && (
        <MenuItem icon="download" onSelect={() => actions.save(file)}>
          {translate('files.download')}
        </MenuItem>
      )}
      {url && actions.canReveal && (
        <MenuItem icon="folder" onSelect={() => void revealAttachmentWithToast({ name, url })}>
          {revealLabel()}
        </MenuItem>
      )}
      {url && actions.canShare && (
        <MenuItem icon="share" onSelect={() => void actions.share(file)}>
          {translate('arf.shareMenu')}
        </MenuItem>
      )}
      {actions.canRemove(file) && (
        <>
          <MenuSeparator />
          <MenuItem icon="trash" tone="danger" onSelect={() => actions.remove(file)}>
            {translate('arf.deleteMenu')}
          </MenuItem>
        </>
      )}
    </>
  );
}
