import { join } from 'node:path';
import { app } from 'electron';
import { type AttachmentSaves, openAttachmentSaves } from './attachment-saves';

let saves: AttachmentSaves | undefined;

/** One map for saving and revealing; opened late, because the profile folder is chosen at start. */
export function attachmentSaves(): AttachmentSaves {
  saves ??= openAttachmentSaves(join(app.getPath('userData'), 'attachment-saves.json'));
  return saves;
}
