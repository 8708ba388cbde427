import type { ReactNode } from 'react';
import { MessageAttachments } from '@/attachments/message-attachments';
import { translate } from '@/lib/texts/translate';
import type { Message } from '@/store/records';
import { bodyCardOf } from './body-cards';
import { DeletedFilesMark } from './deleted-marks';
import { MessageText } from './message-text';

export interface MessageBodyProps {
  message: Message;
  mine: boolean;
  answeredInChat: boolean;
}

export function MessageBody({ message, mine, answeredInChat }: MessageBodyProps) {
  const card = bodyCardOf(message, { answeredInChat });
  const attachments = message.attachments ?? [];
  const text: ReactNode = message.content && (!card || card.withText) && <MessageText message={message} />;
  return (
    <>
      {text}
      {card?.node}
      {message.edited_at && <span className="msg-edited"> ({translate('chat.edited')})</span>}
      {attachments.length > 0 && (
        <MessageAttachments message={message} attachments={attachments} mine={mine} />
      )}
      <DeletedFilesMark m={message} />
    </>
  );
}
