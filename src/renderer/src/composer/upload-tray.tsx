/*
 * Shows the files of the next message with one note for all of them. The note is chosen from the
 * text's length and the state of the uploads, while removing a file is left to the caller.
 */
import { AttachmentChip, AttachmentTray } from 'bolm-ui/chat/attachment-chip';
import { currentLang, translate } from '@/lib/texts/translate';
import { COMPOSER_MAX_CHARS, groupDigits } from './text-limit';
import { hasAny, type UploadsState } from './uploads';

/**
 * A length of 50001 is shown as 50.001 in German and as 50,001 otherwise.
 */
export const tooLongText = (length: number): string =>
  translate('chat.tooLong', {
    n: groupDigits(length, currentLang()),
    max: groupDigits(COMPOSER_MAX_CHARS, currentLang()),
  });

interface UploadTrayProps {
  uploads: UploadsState;
  tooLong: number | null;
  onRemove: (key: string) => void;
}

export function UploadTray({ uploads, tooLong, onRemove }: UploadTrayProps) {
  const { drafts, error, imageHint, hurried } = uploads;
  // An image hint alone doesn't open the tray.
  if (drafts.length === 0 && !error && tooLong === null) return null;
  const waits = hurried && hasAny(drafts, 'uploading');
  // A text that is too long comes before any hint, and a hint hides the error of the last added
  // files. Waiting for uploads comes before the image hint.
  const hint = tooLong === null && (waits || imageHint);
  const hintKey = waits ? 'attach.waitUpload' : 'attach.imageHint';
  const note = tooLong !== null ? tooLongText(tooLong) : hint ? translate(hintKey) : error;
  return (
    <AttachmentTray note={note} noteIcon={hint ? 'info' : 'alert'} noteTone={hint ? undefined : 'error'}>
      {drafts.length > 0 &&
        drafts.map(({ key, ...draft }) => (
          <AttachmentChip
            key={key}
            name={draft.name}
            size={draft.size}
            kind={draft.kind}
            preview={draft.preview}
            state={draft.state}
            progress={draft.progress}
            error={draft.error}
            removeLabel={translate('attach.remove')}
            onRemove={() => onRemove(key)}
          />
        ))}
    </AttachmentTray>
  );
}
