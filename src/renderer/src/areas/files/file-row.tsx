/*
 * Draws one file of the list in two shapes, a text row and a picture tile, which take the same
 * props so that the page can swap one for the other. Both sit inside the same list entry, which
 * remembers where a right click happened and shows the file's menu there. A click on either shape
 * opens the file in the side panel. What a person can do with the file comes in through the shared
 * actions object.
 */
import { MenuAt } from 'bolm-ui/menu';
import { Picture } from 'bolm-ui/picture';
import { type MouseEvent, type ReactNode, useState } from 'react';
import type { FileItem } from '@/lib/records/files';
import { translate } from '@/lib/texts/translate';
import { openAreaPanel } from '@/store/panels';
import { resolveAssetUrl } from '@/store/sending/attachments';
import { AreaIconButton } from '@/ui/area/area-icon-button';
import { AreaRow } from '@/ui/area/area-row';
import { AreaRowMenu } from '@/ui/area/area-row-menu';
import { formatListTime } from '@/ui/dates';
import { fileKey, fileKindLine, isPreviewableImage, jumpTarget } from './file-facts';
import { FileBox, FileIcon } from './file-icon';
import { FileMenu, hasFileMenu } from './file-menu';
import { AuthorChip, type FileOrigin } from './file-origin';
import type { FileActions } from './use-file-actions';

interface FileProps {
  file: FileItem;
  origin: FileOrigin;
  /** Whether the side panel shows this file. */
  current: boolean;
  actions: FileActions;
}

/**
 * The page compares the open panel with the same fileKey to work out `current`, so a different key
 * here would open the file but leave its entry unmarked.
 */
const openFile = (file: FileItem) => openAreaPanel('files', fileKey(file));

/** A list entry that opens the file's menu on a right click. */
function Entry({ file, actions, children }: Pick<FileProps, 'file' | 'actions'> & { children: ReactNode }) {
  // Null while no menu is open; otherwise the click position, measured from the viewport and not
  // from the list.
  const [menu, setMenu] = useState<{ x: number; y: number } | null>(null);
  const openMenu = (event: MouseEvent) => {
    // Stops the default handling of the right click, so that only this menu answers it.
    event.preventDefault();
    setMenu({ x: event.clientX, y: event.clientY });
  };
  return (
    <li onContextMenu={openMenu} data-menu={menu ? '' : undefined}>
      {children}
      {menu && (
        <MenuAt {...menu} label={file.name} onClose={() => setMenu(null)}>
          <FileMenu file={file} actions={actions} onOpen={() => openFile(file)} />
        </MenuAt>
      )}
    </li>
  );
}

/**
 * Each hover button appears only if its action can do something: jumping needs a target,
 * downloading needs a URL. The actions check the same conditions again and do nothing without
 * them.
 */
export function FileRow({ file, origin, current, actions }: FileProps) {
  return (
    <Entry file={file} actions={actions}>
      <AreaRow
        label={file.name}
        current={current}
        lead={<FileIcon file={file} />}
        title={file.name}
        sub={
          <>
            {fileKindLine(file)} · <AuthorChip origin={origin} />
          </>
        }
        rest={formatListTime(file.created_at)}
        hover={
          <>
            {jumpTarget(file) && (
              <AreaIconButton
                sm
                icon="reply"
                label={translate('files.goTo')}
                onClick={() => actions.go(file)}
              />
            )}
            {file.url && (
              <AreaIconButton
                sm
                icon="download"
                label={translate('files.download')}
                onClick={() => actions.save(file)}
              />
            )}
            {hasFileMenu(file, actions) && (
              <AreaRowMenu>
                <FileMenu file={file} actions={actions} />
              </AreaRowMenu>
            )}
          </>
        }
        onOpen={() => openFile(file)}
      />
    </Entry>
  );
}

export function FileTile({ file, origin, current, actions }: FileProps) {
  // The thumbnail wins over the full file: with both '/t' and '/x' set, '/t' is shown. Without a
  // previewable type or any URL the value is falsy, and the tile falls back to the file box.
  const picture = isPreviewableImage(file) && (file.thumbnail_url || file.url);
  return (
    <Entry file={file} actions={actions}>
      <button
        type="button"
        data-row
        className="file-tile"
        aria-label={file.name}
        aria-current={current || undefined}
        onClick={() => openFile(file)}
      >
        <span className="file-thumb">
          {picture ? (
            <Picture
              src={resolveAssetUrl(picture)}
              alt=""
              loading="lazy"
              decoding="async"
              draggable={false}
              instead={<FileBox file={file} size={22} />}
            />
          ) : (
            <FileBox file={file} size={22} />
          )}
        </span>
        <span className="file-name">{file.name}</span>
        <AuthorChip origin={origin} />
      </button>
    </Entry>
  );
}
