/*
 * Draws a file as a small icon or as a larger box with its type. Both put the kind in `data-kind`,
 * so styles can depend on it.
 */
import { Icon } from 'bolm-ui/icon';
import type { FileItem } from '@/lib/records/files';
import { PreviewFavicon } from '@/previews/preview-parts';
import { fileKind, fileKindIcon, fileKindLabel } from './file-facts';

/**
 * A favicon takes the place of the icon, but the kind stays the same.
 */
export const FileIcon = ({ file }: { file: FileItem }) => (
  <span className="file-icon" data-kind={fileKind(file)}>
    {file.preview?.favicon ? (
      <PreviewFavicon src={file.preview.favicon} />
    ) : (
      <Icon name={fileKindIcon(file)} size={16} />
    )}
  </span>
);

/** Shows a file's icon and type in place of a picture. */
export const FileBox = ({ file, size }: { file: FileItem; size: number }) => (
  <span className="file-box" data-kind={fileKind(file)}>
    <Icon name={fileKindIcon(file)} size={size} />
    <small>{fileKindLabel(file).toUpperCase()}</small>
  </span>
);
