/*
 * Derives display facts from a file's name, MIME type and size: its 3D format, whether a preview
 * is allowed, and its type label. The name's extension takes precedence over the MIME type.
 */
import { fileExtension } from '@shared/attachment-rules';
import type { Attachment } from '@/lib/records/messages';
import { type TextKey, translate } from '@/lib/texts/translate';

const MODEL_PREVIEW_MAX_BYTES = 30 * 1024 * 1024;
const LONGEST_KIND = 5;

export type ModelFormat = 'glb' | 'gltf' | 'stl' | 'obj';

const MODEL_EXTENSIONS: readonly string[] = ['glb', 'gltf', 'stl', 'obj'] satisfies ModelFormat[];
const MODEL_MIME_FORMATS = new Map<string, ModelFormat>([
  ['model/gltf-binary', 'glb'],
  ['model/gltf+json', 'gltf'],
  ['model/stl', 'stl'],
  ['application/sla', 'stl'],
  ['application/vnd.ms-pki.stl', 'stl'],
  ['model/obj', 'obj'],
]);

/**
 * Drops parameters and case, so `Model/STL; x=1` becomes `model/stl`. A missing type becomes an
 * empty string, which matches no format.
 */
const mimeOf = (mime: string | null | undefined) => (mime ?? '').split(';', 1)[0]!.trim().toLowerCase();

export function modelFormatOf(name: string, mime?: string | null): ModelFormat | null {
  const extension = fileExtension(name);
  if (MODEL_EXTENSIONS.includes(extension)) return extension as ModelFormat;
  return MODEL_MIME_FORMATS.get(mimeOf(mime)) ?? null;
}

type FileFacts = Pick<Attachment, 'name' | 'mime' | 'size'>;

/**
 * A file of unknown size counts as 0 bytes and passes the limit.
 */
export const canPreviewModel = ({ name, mime, size = 0 }: FileFacts): boolean =>
  modelFormatOf(name, mime) !== null && size <= MODEL_PREVIEW_MAX_BYTES;

/** Returns a short label for the file's type, such as "PDF". */
export function fileKindLabel({ name, mime }: FileFacts): string {
  const extension = fileExtension(name);
  // A longer extension falls through to the MIME subtype: `notes.markdown` with `text/markdown`
  // gives "MARKDOWN", and without a MIME type the generic label.
  if (extension && extension.length <= LONGEST_KIND) return extension.toUpperCase();
  return mimeOf(mime).split('/')[1]?.toUpperCase() || translate('attach.fileKind');
}

const REVEAL_KEYS: Record<string, TextKey> = {
  darwin: 'deviceFile.reveal.mac',
  win32: 'deviceFile.reveal.windows',
};

/** Returns the label for showing a file in the platform's file manager, such as "Show in Finder". */
export const revealLabel = (platform = document.documentElement.dataset.platform): string =>
  translate(REVEAL_KEYS[platform ?? ''] ?? 'deviceFile.reveal.linux');
