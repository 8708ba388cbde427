/*
 * Turns a paste that isn't plain text into uploads. The handler classifies the clipboard during
 * the event, then adds the files it holds or, failing that, asks the bridge for the copied ones
 * and reports what was left out.
 */
import type { ClipboardFilesResult } from '@shared/bolm-bridge';
import { type ClipboardEvent, useCallback } from 'react';
import { translate } from '@/lib/texts/translate';
import { getBridge } from '@/store/state';
import { classifyPaste } from './paste';
import { tooBigNamedText, tooManyText, type Uploads } from './uploads';

/**
 * Only one problem is reported, with size first. Skipped entries count only if no file came
 * through: two files and one skipped give null.
 */
function leftOut({ tooBig, more, skipped, files }: ClipboardFilesResult): string | null {
  if (tooBig.length > 0) return tooBig.map(tooBigNamedText).join(' · ');
  if (more > 0) return tooManyText();
  return skipped > 0 && files.length === 0 ? translate('attach.folder') : null;
}

/** Adds files that were copied in the file manager, which the page itself can't read. */
async function addCopiedFiles(uploads: Uploads): Promise<void> {
  const copied = await getBridge()
    ?.clipboardFiles?.()
    .catch(() => null);
  // Without a bridge or after a failed call, the paste adds nothing and shows no error.
  if (!copied) return;
  uploads.add(copied.files.map(({ data, name, mime }) => new File([data as BlobPart], name, { type: mime })));
  const error = leftOut(copied);
  if (error) uploads.setError(error);
}

export const usePaste = (uploads: Uploads) =>
  useCallback(
    (event: ClipboardEvent) => {
      const { types, files } = event.clipboardData;
      const list = Array.from(files);
      const kind = classifyPaste({ types, files: list, text: event.clipboardData.getData('text/plain') });
      if (kind === 'text') return;
      event.preventDefault();
      if (kind === 'files') uploads.add(list);
      else void addCopiedFiles(uploads);
    },
    [uploads],
  );
