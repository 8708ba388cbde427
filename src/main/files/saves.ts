import { join } from 'node:path';
import { app } from 'electron';
import { type AttachmentSaves, openAttachmentSaves } from './attachment-saves';

let saves: AttachmentSaves | undefined;

/** Returns the record of saved attachments. It is opened on first use, after the user-data folder has been set. */
export function attachmentSaves(): AttachmentSaves {
  saves ??= openAttachmentSaves(join(app.getPath('userData'), 'attachment-saves.json'));
  return saves;
}
