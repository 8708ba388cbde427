/*
 * Builds the menu entries for one message. Copying and deleting are left to the owner through
 * callbacks, while replying, opening the run and marking as unread call the store's functions
 * directly. What is offered depends on the message's author and metadata, on whether the row is in
 * a thread, and on the viewer. The optional groups bring their own separators, so a hidden group
 * leaves no stray line.
 */
import { MenuItem, MenuSeparator } from 'bolm-ui/menu';
import { translate } from '@/lib/texts/translate';
import { canDeleteMessage } from '@/rules/message-rules';
import { canMarkUnread, isSetupActionMessage } from '@/store/message-facts';
import { openThread } from '@/store/open-message';
import { markThreadUnread } from '@/store/read-state';
import type { Message } from '@/store/records';
import { openRunPanel } from '@/store/runs';
import { useViewerContext } from '@/ui/viewer-context';
import { toastFailure } from './use-request';

export interface RowMenuItemsProps {
  message: Message;
  inThread: boolean;
  onCopy: () => void;
  onCopyMarkdown: () => void;
  onDelete: () => void;
}

/**
 * The type of `run_id` is checked at run time; an empty one counts as none, which hides the entry
 * for the run.
 */
const runIdOf = ({ author, meta }: Message) =>
  author.type === 'agent' && typeof meta?.run_id === 'string' && meta.run_id ? meta.run_id : null;

async function markUnread(message: Message): Promise<void> {
  // The menu discards this promise, so a failure must be caught here to reach the person.
  try {
    await markThreadUnread(message);
  } catch (failure) {
    toastFailure('threads.markUnreadFailed', failure);
  }
}

/** What can be done with a message: the same items behind "More" and behind a right click. */
export function RowMenuItems({ message, inThread, onCopy, onCopyMarkdown, onDelete }: RowMenuItemsProps) {
  const viewer = useViewerContext();
  const setup = isSetupActionMessage(message.author.type, message.meta);
  // Kept as a value because the separator depends on it too: it is drawn if there is a reply
  // entry, a run entry or both.
  const canReply = !inThread && !setup;
  const runId = runIdOf(message);
  return (
    <>
      <MenuItem icon="copy" onSelect={onCopy}>
        {translate('d1.copyText')}
      </MenuItem>
      {message.content && (
        <MenuItem icon="code" onSelect={onCopyMarkdown}>
          {translate('d1.copyMarkdown')}
        </MenuItem>
      )}
      {(canReply || runId) && <MenuSeparator />}
      {canReply && (
        <MenuItem icon="thread" onSelect={() => void openThread(message)}>
          {translate('chat.replyInThread')}
        </MenuItem>
      )}
      {runId && (
        <MenuItem icon="history" onSelect={() => openRunPanel(runId)}>
          {translate('d1.runOpen')}
        </MenuItem>
      )}
      {!setup && canMarkUnread(message, viewer.userId) && (
        <>
          <MenuSeparator />
          <MenuItem icon="inbox" onSelect={() => void markUnread(message)}>
            {translate('threads.markUnread')}
          </MenuItem>
        </>
      )}
      {!setup && canDeleteMessage(message, viewer) && (
        <>
          <MenuSeparator />
          <MenuItem icon="trash" tone="danger" onSelect={onDelete}>
            {translate('delete.action')}
          </MenuItem>
        </>
      )}
    </>
  );
}
