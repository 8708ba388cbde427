/*
 * Draws one entry that is being sent as an own message, through the same author, text and
 * attachment parts that take a `Message`. The foot depends on `p.failed`: while sending, a spinner
 * shows only on the last row; after a failure, an alert takes its place. Retry is offered only if
 * the entry has no error text, and hands `p.tempId` back to `sendMessage`; an entry with an error
 * text can only be discarded.
 */
import { Icon } from 'bolm-ui/icon';
import { IconButton } from 'bolm-ui/icon-button';
import { Spinner } from 'bolm-ui/spinner';
import { useMemo } from 'react';
import { MessageAttachments } from '@/attachments/message-attachments';
import type { Message } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { discardPending, sendMessage } from '@/store/sending/sending';
import { useStore } from '@/store/state';
import type { PendingSend } from '@/store/types';
import { MessageText } from '../body/message-text';
import { SpokenAuthor } from '../message/message-author';

/** Returns the message as it will be shown once the service has it. */
const asMessage = (entry: PendingSend, userId: string | null): Message => ({
  id: entry.tempId,
  channel_id: entry.channelId,
  thread_root_id: entry.threadRootId,
  author: { type: 'user', id: userId },
  content: entry.content,
  created_at: '',
  attachments: entry.attachments,
});

/** Shows a message that is being sent, or that could not be sent. */
export function PendingMessage({ p, last }: { p: PendingSend; last: boolean }) {
  const userId = useStore((state) => state.profile?.user.id ?? null);
  // Keeps one object for as long as the entry and the user stay the same, so the parts below don't
  // get a new `message` on each render.
  const message = useMemo(() => asMessage(p, userId), [p, userId]);
  // React leaves out an undefined `data-last` but would write false as the word "false", hence the
  // `|| undefined`. `data-pending` needs that word: the arrow keys find a failed message by
  // `.msg[data-pending=false]`.
  return (
    <div className="msg" data-look="mine" data-last={last || p.failed || undefined} data-pending={!p.failed}>
      <SpokenAuthor message={message} own />
      <div className="msg-body">
        {p.content && <MessageText message={message} />}
        {p.attachments && p.attachments.length > 0 && (
          <MessageAttachments message={message} attachments={p.attachments} />
        )}
      </div>
      <div className="msg-foot">
        {p.failed ? (
          <div className="msg-failed" role="alert">
            <Icon name="alert" size={14} />
            <span>{p.error || translate('d1.notSent')}</span>
            {!p.error && (
              <>
                <span aria-hidden>·</span>
                <button
                  type="button"
                  onClick={() => void sendMessage(p.channelId, p.content, p.threadRootId, p.tempId)}
                >
                  {translate('d1.retry')}
                </button>
              </>
            )}
            <IconButton
              size="sm"
              icon="x"
              label={translate('chat.discard')}
              onClick={() => discardPending(p.tempId)}
            />
          </div>
        ) : (
          last && (
            <span className="msg-status">
              <Spinner size={10} label="" /> {translate('chat.sending')}
            </span>
          )
        )}
      </div>
    </div>
  );
}
