/*
 * Renders the marks that stand in for a deleted message and for its deleted attachments. The
 * tooltip of the message mark gives the time when the message was created, not when it was
 * deleted. Without deleted attachments the files mark renders nothing.
 */
import { Icon } from 'bolm-ui/icon';
import type { Message } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { deletedAttachments } from '@/rules/message-rules';
import { formatClock } from '@/ui/dates';

export const DeletedMessageMark = ({ m }: { m: Message }) => (
  <span className="msg-gone" title={formatClock(m.created_at)}>
    <Icon name="trash" size={13} />
    {translate('delete.message')}
  </span>
);

export const DeletedFilesMark = ({ m }: { m: Message }) =>
  deletedAttachments(m).map(({ id, kind }) => (
    <span key={id} className="msg-gone">
      <Icon name={kind} size={13} />
      {translate('delete.file')}
    </span>
  ));
