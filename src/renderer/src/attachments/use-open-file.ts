/*
 * Opens one attachment at a time and keeps the preview that results. `open` guards against
 * overlapping calls and marks the file as opening, then `show` asks the store for the content and
 * turns the kind of answer into a preview or a notice. The caller renders `preview` and closes it
 * with `setPreview`.
 */
import { useRef, useState } from 'react';
import type { Attachment } from '@/lib/records/messages';
import { awaitPlace } from '@/store/place/late-places';
import { openAttachmentPreview } from '@/store/sending/attachments';
import { showFileError, showSaved } from './file-actions';
import type { PreviewedText } from './text-preview-dialog';

/** The preview of a message's files that is open over the window. */
type OpenPreview =
  | { kind: 'pictures'; pictures: readonly Attachment[]; index: number }
  | { kind: 'text' | 'markdown'; file: Attachment; shown: PreviewedText };

export function useOpenFile() {
  const [preview, setPreview] = useState<OpenPreview | null>(null);
  const [opening, setOpening] = useState<string | null>(null);
  // A ref and not state, because a second click can come before the next render and must already
  // see the new value.
  const busy = useRef(false);

  async function show(file: Attachment): Promise<void> {
    // Taken before the request, so that the check after the `await` can tell whether this place is
    // still the awaited one. Text that arrives too late is dropped.
    const isAwaited = awaitPlace();
    const answer = await openAttachmentPreview(file);
    if (answer.kind === 'image') setPreview({ kind: 'pictures', pictures: [file], index: 0 });
    else if (answer.kind === 'text' || answer.kind === 'markdown') {
      const { kind, text, truncated } = answer;
      if (isAwaited()) setPreview({ kind, file, shown: { name: file.name, text, truncated } });
    } else if (answer.kind === 'error') showFileError('attach.previewFailed', file.name);
    else if (answer.kind === 'downloaded') {
      if (answer.result === 'saved') showSaved(file.name);
      if (answer.result === 'error') showFileError('attach.saveFailed', file.name);
    }
  }

  const open = async (file: Attachment) => {
    if (busy.current) return;
    busy.current = true;
    setOpening(file.id);
    try {
      // The `finally` block frees the hook even if `show` throws. Otherwise `busy` would stay set
      // and no file could be opened again. The error itself still reaches the caller.
      await show(file);
    } finally {
      busy.current = false;
      setOpening(null);
    }
  };
  return { preview, setPreview, opening, open };
}
