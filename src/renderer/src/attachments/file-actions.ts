/*
 * Saves and reveals attachments through the store and turns the results into toasts. After a
 * successful save, the toast offers to reveal the file where the platform supports it, and that
 * button leads back into this code, so a failed reveal gets an error toast as well.
 */
import { showToast } from 'bolm-ui/toast';
import type { Attachment } from '@/lib/records/messages';
import { type TextKey, translate } from '@/lib/texts/translate';
import { canRevealAttachment, downloadAttachment, revealAttachmentFile } from '@/store/sending/attachments';
import { revealLabel } from './file-rules';

const SHORT_MS = 2500;
/** How long a toast with a button is shown, so that there is time to click it. */
const WITH_ACTION_MS = 5000;

type File = Pick<Attachment, 'name' | 'url'>;

export const showFileError = (key: TextKey, name: string): void =>
  showToast({ tone: 'error', title: translate(key), description: name });

export const showSaved = (name: string): void =>
  showToast({ tone: 'ok', title: translate('attach.saved'), description: name, duration: SHORT_MS });

/**
 * Without reveal support, the toast has no button and disappears after 2.5 seconds instead of 5.
 */
function showSavedToast(file: File): void {
  if (!canRevealAttachment()) {
    showSaved(file.name);
    return;
  }
  showToast({
    tone: 'ok',
    title: translate('attach.saved'),
    description: file.name,
    duration: WITH_ACTION_MS,
    action: { label: revealLabel(), onClick: () => void revealAttachmentWithToast(file) },
  });
}

export async function revealAttachmentWithToast(file: File): Promise<void> {
  if ((await revealAttachmentFile(file)) === 'error') showFileError('attach.revealFailed', file.name);
}

/**
 * A result other than `saved` or `error` ends without a toast.
 */
export async function saveWithToast(file: File): Promise<void> {
  const result = await downloadAttachment(file);
  if (result === 'saved') showSavedToast(file);
  if (result === 'error') showFileError('attach.saveFailed', file.name);
}
