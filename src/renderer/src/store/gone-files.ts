import type { AppState } from './types';

export interface FileEntry {
  id: string;
  source: string;
  message_id?: string | null;
}

/** Hides files whose message or attachment was deleted since the list was loaded. */
export const withoutGoneFiles = <T extends FileEntry>(items: T[], gone: AppState['goneFiles']): T[] =>
  items.filter(
    (item) =>
      item.source !== 'attachment' ||
      !(gone.attachments[item.id] || (item.message_id && gone.messages[item.message_id])),
  );
