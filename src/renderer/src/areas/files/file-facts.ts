/*
 * Derives what the file list and panel display from a `FileItem`: kind, icon, label, line of
 * facts, and whether it has a picture or a message to go to. `fileKind` is the base for the icon,
 * while the label looks up the extension by itself. Nothing here keeps state, so the functions can
 * be called in any order during rendering.
 */
import { fileExtension } from '@shared/attachment-rules';
import { formatBytes } from 'bolm-ui/format';
import type { IconName } from 'bolm-ui/icon-names';
import { fileKindLabel as attachmentKindLabel } from '@/attachments/file-rules';
import type { FileItem } from '@/lib/records/files';
import type { TextKey } from '@/lib/texts/catalog';
import { currentLang, translate } from '@/lib/texts/translate';
import type { MessagePlace } from '@/store/conversations/jump-to-message';

/** Ids are unique only within their source. */
export const fileKey = ({ source, id }: Pick<FileItem, 'source' | 'id'>): string => `${source}:${id}`;

type FileKind = 'link' | 'img' | 'pdf' | 'sheet' | 'code' | 'doc';

const words = (text: string): ReadonlySet<string> => new Set(text.split(' '));
const SHEETS = words('xlsx xls csv numbers ods');
const CODE = words('ts tsx js jsx mjs py json swift kt go rs rb sh sql css html yml yaml');
const TEXTS = words('md txt log rtf');

const mimeOf = ({ mime }: FileItem) => (mime ?? '').toLowerCase();

/**
 * The first match wins, so the order matters: a preview is a link whatever its name, and an
 * `image/png` file called `a.pdf` is an `img`. What nothing matches is a `doc`.
 */
export function fileKind(file: FileItem): FileKind {
  const mime = mimeOf(file);
  const extension = fileExtension(file.name);
  if (file.source === 'preview') return 'link';
  if (mime.startsWith('image/')) return 'img';
  if (mime === 'application/pdf' || extension === 'pdf') return 'pdf';
  if (/sheet|excel|csv/.test(mime) || SHEETS.has(extension)) return 'sheet';
  return CODE.has(extension) ? 'code' : 'doc';
}

const FILE_KIND_ICONS: Record<FileKind, IconName> = {
  pdf: 'fileText',
  sheet: 'table',
  img: 'image',
  doc: 'file',
  link: 'globe',
  code: 'code',
};

export function fileKindIcon(file: FileItem): IconName {
  const kind = fileKind(file);
  // Text has no kind of its own. `notes.md` is a `doc` and gets the text icon here, while `a.css`
  // with `text/css` is `code` and keeps the code icon.
  const isText = mimeOf(file).startsWith('text/') || TEXTS.has(fileExtension(file.name));
  return kind === 'doc' && isText ? 'fileText' : FILE_KIND_ICONS[kind];
}

const FILE_KIND_LABELS = new Map<string, TextKey>([
  ['md', 'arf.kind.md'],
  ['markdown', 'arf.kind.md'],
  ['xlsx', 'arf.kind.sheet'],
  ['xls', 'arf.kind.sheet'],
  ['docx', 'arf.kind.word'],
  ['doc', 'arf.kind.word'],
  ['pptx', 'arf.kind.slides'],
  ['ppt', 'arf.kind.slides'],
  ['ts', 'arf.kind.ts'],
  ['tsx', 'arf.kind.ts'],
  ['js', 'arf.kind.js'],
  ['jsx', 'arf.kind.js'],
  ['mjs', 'arf.kind.js'],
  ['py', 'arf.kind.py'],
]);

/**
 * Extensions outside the map fall back to the label that attachments use.
 */
export function fileKindLabel(file: FileItem): string {
  if (file.source === 'preview') return translate('files.previewKind');
  const known = FILE_KIND_LABELS.get(fileExtension(file.name));
  return known ? translate(known) : attachmentKindLabel({ name: file.name, mime: file.mime });
}

/**
 * Parts that are missing come out as `false`, null or undefined and are filtered out, so no stray
 * dots remain. The check against null lets a size of 0 through to be formatted.
 */
export function fileKindLine(file: FileItem): string {
  const { source, preview, size, legacy } = file;
  const parts =
    source === 'preview'
      ? [preview?.path || preview?.url]
      : [
          size != null && formatBytes(size, currentLang()),
          source === 'legacy' && legacy && translate(legacy.generated ? 'files.generated' : 'files.uploaded'),
        ];
  return [fileKindLabel(file), ...parts].filter(Boolean).join(' · ');
}

/** The page can't show the first three types, and the service offers SVG files only as downloads. */
const UNSHOWABLE = words('image/heic image/heif image/tiff image/svg+xml');

/**
 * `file.kind` is a field of the record, not the result of `fileKind`. A file without a MIME type
 * fails, even if its kind is `image`.
 */
export function isPreviewableImage(file: FileItem): boolean {
  const mime = mimeOf(file);
  const hasPicture = Boolean(file.thumbnail_url || file.url);
  return file.kind === 'image' && hasPicture && mime.startsWith('image/') && !UNSHOWABLE.has(mime);
}

/** Returns the place of the message that the file was sent with. */
export function jumpTarget({ message_id: messageId, place }: FileItem): MessagePlace | null {
  if (!messageId || !place) return null;
  const root = place.thread_root_id;
  // A message that is its own root isn't treated as a reply: message `m1` with root `m1` gives
  // null, but with root `m0` it gives `m0`.
  return { channelId: place.channel_id, messageId, threadRootId: root !== messageId ? root : null };
}
