import type { FileSearch } from '@/lib/api/files';
import type { Message } from '@/lib/records/messages';
import { deletedAttachments, isDeletedMessage } from '@/rules/message-rules';
import { getApi, getState, setState } from '../state';
import type { AppState } from '../types';

interface FileEntry {
  id: string;
  source: string;
  message_id?: string | null;
}

/** Returns the list without files whose message or attachment was deleted since it was loaded. */
export const withoutGoneFiles = <T extends FileEntry>(items: T[], gone: AppState['goneFiles']): T[] =>
  items.filter(
    (item) =>
      item.source !== 'attachment' ||
      !(gone.attachments[item.id] || (item.message_id && gone.messages[item.message_id])),
  );

/** Notes the deleted files of a message, because lists of files that were loaded earlier still contain them. */
export function hideGoneFiles(message: Message): void {
  const { messages, attachments } = getState().goneFiles;
  const files = deletedAttachments(message).filter((file) => !attachments[file.id]);
  const deleted = isDeletedMessage(message) && !messages[message.id];
  if (!deleted && files.length === 0) return;
  setState({
    goneFiles: {
      messages: deleted ? { ...messages, [message.id]: true } : messages,
      attachments: { ...attachments, ...Object.fromEntries(files.map((file) => [file.id, true])) },
    },
  });
}

export const fetchFiles = (search: FileSearch) => getApi()!.listFiles(search);
