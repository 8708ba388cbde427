/*
 * Shows a message's attachments: images as tiles, other files as rows, and models with a 3D
 * preview above their row. Clicking a file sets one shared preview state, which decides whether
 * the lightbox, the text dialog or the Markdown dialog appears. A right click fills a separate
 * menu state, and the menu can in turn open the file or start its deletion.
 */
import { fileIcon } from 'bolm-ui/chat/file-icon';
import { FileRow } from 'bolm-ui/chat/file-row';
import { ImageTiles } from 'bolm-ui/chat/image-tiles';
import { formatBytes } from 'bolm-ui/format';
import { Spinner } from 'bolm-ui/spinner';
import { type MouseEvent, useState } from 'react';
import type { Attachment, Message } from '@/lib/records/messages';
import { currentLang, translate } from '@/lib/texts/translate';
import { resolveAssetUrl } from '@/store/sending/attachments';
import { DeleteFileDialog } from '@/ui/delete-dialogs';
import { AttachmentMenu } from './attachment-menu';
import { DownloadButton, DownloadIcon } from './download-button';
import { canPreviewModel, fileKindLabel } from './file-rules';
import { MarkdownPreviewDialog } from './markdown-preview';
import { ModelPreview } from './model-preview';
import { PictureLightbox } from './picture-lightbox';
import { tileSource } from './picture-source';
import { TextPreviewDialog } from './text-preview-dialog';
import { useOpenFile } from './use-open-file';
import './texts';
import './attachments.css';

const MAX_IMAGE_TILES = 4;

interface MessageAttachmentsProps {
  message: Message;
  attachments: readonly Attachment[];
}

/**
 * Leaves out an unknown size together with its separator, while a size of 0 is still shown.
 */
const metaOf = (file: Attachment) =>
  [fileKindLabel(file), file.size === undefined ? '' : formatBytes(file.size, currentLang())]
    .filter(Boolean)
    .join(' · ');

export function MessageAttachments({ message, attachments }: MessageAttachmentsProps) {
  const { preview, setPreview, opening, open } = useOpenFile();
  // Holds the pointer position along with the file, because the menu opens where the click
  // happened.
  const [menu, setMenu] = useState<{ x: number; y: number; file: Attachment } | null>(null);
  const [deleting, setDeleting] = useState<Attachment | null>(null);
  // Must come after the hooks, which React requires to run in the same order on every render.
  if (attachments.length === 0) return null;

  // The positions in this filtered list are the indexes that the tiles, the context menu and the
  // lightbox share. For a text file followed by two images, the first image has index 0, not 1.
  const pictures = attachments.filter((each) => each.kind === 'image');
  const files = attachments.filter((each) => each.kind !== 'image');
  // A message that is still being sent has no time yet.
  const sent = message.created_at ? message : undefined;
  // Passed to both text dialogs. The lightbox closes itself by reporting a null index instead.
  const close = () => setPreview(null);
  /** Compares ids, because an updated message brings new records for the same files. */
  const indexOf = ({ id }: Attachment) => pictures.findIndex((picture) => picture.id === id);
  // Stores the list together with the index, so that the index still fits if the message changes
  // while the lightbox is open.
  const showPicture = (index: number) => setPreview({ kind: 'pictures', pictures, index });

  // Without a file, as for a click between tiles, the event passes on untouched and its usual
  // handling applies. Otherwise it stops here, so that neither the browser's menu nor a context
  // menu handler further up responds too.
  const openMenu = (event: MouseEvent, file: Attachment | undefined) => {
    if (!file) return;
    event.preventDefault();
    event.stopPropagation();
    setMenu({ x: event.clientX, y: event.clientY, file });
  };
  // Finds the picture by the `data-index` of the nearest enclosing element, since the click may
  // hit something inside the tile. A value of "2" gives the third picture.
  const tileUnder = ({ target }: MouseEvent) => {
    const tile = (target as Element).closest<HTMLElement>('[data-index]');
    return tile ? pictures[Number(tile.dataset.index)] : undefined;
  };

  // Used both on its own and below a model preview. While this file is being opened, a spinner
  // takes the place of its download button.
  const row = (file: Attachment) => (
    <FileRow
      name={file.name}
      icon={fileIcon(file.mime, file.name)}
      meta={metaOf(file)}
      onOpen={() => void open(file)}
      action={
        opening === file.id ? (
          <span className="files-busy">
            <Spinner size={14} label={translate('attach.opening')} />
          </span>
        ) : (
          <DownloadIcon file={file} />
        )
      }
    />
  );

  return (
    <div className="files" data-message-attachments>
      {pictures.length > 0 && (
        // biome-ignore lint/a11y/noStaticElementInteractions: the tiles inside are buttons
        <div onContextMenu={(event) => openMenu(event, tileUnder(event))}>
          <ImageTiles
            items={pictures.map((picture) => ({
              id: picture.id,
              src: tileSource(picture, pictures.length === 1),
              alt: picture.name,
              width: picture.width,
              height: picture.height,
            }))}
            max={MAX_IMAGE_TILES}
            openLabel={translate('attach.openImage')}
            onOpen={showPicture}
          />
        </div>
      )}
      {files.map((file) => (
        // biome-ignore lint/a11y/noStaticElementInteractions: the row inside is a button
        <div key={file.id} className="files-item" onContextMenu={(event) => openMenu(event, file)}>
          {canPreviewModel(file) ? (
            <ModelPreview
              url={resolveAssetUrl(file.url)}
              name={file.name}
              mime={file.mime}
              file={row(file)}
            />
          ) : (
            row(file)
          )}
        </div>
      ))}
      {menu && (
        <AttachmentMenu
          at={menu}
          file={menu.file}
          message={sent}
          onOpen={() => (menu.file.kind === 'image' ? showPicture(indexOf(menu.file)) : void open(menu.file))}
          onDelete={() => setDeleting(menu.file)}
          onClose={() => setMenu(null)}
        />
      )}
      {preview?.kind === 'pictures' && (
        <PictureLightbox
          pictures={preview.pictures}
          index={preview.index}
          message={sent}
          onIndexChange={(index) => setPreview(index === null ? null : { ...preview, index })}
        />
      )}
      {preview?.kind === 'text' && (
        <TextPreviewDialog
          file={preview.shown}
          footer={<DownloadButton file={preview.file} />}
          onClose={close}
        />
      )}
      {preview?.kind === 'markdown' && (
        <MarkdownPreviewDialog
          file={preview.shown}
          footer={<DownloadButton file={preview.file} />}
          onClose={close}
        />
      )}
      <DeleteFileDialog file={deleting} message={message} onClose={() => setDeleting(null)} />
    </div>
  );
}
