/*
 * Stacks the parts of a message: text, card, edit mark, attachments and the mark for deleted
 * files. `bodyCardOf` decides first, because a card can take the place of the text. The text goes
 * through `SpokenText`, which splits an agent's answer where the person stopped hearing it.
 */
import type { ReactNode } from 'react';
import { MessageAttachments } from '@/attachments/message-attachments';
import { translate } from '@/lib/texts/translate';
import type { Message } from '@/store/records';
import { heardEnd } from './agent-text';
import { bodyCardOf } from './body-cards';
import { DeletedFilesMark } from './deleted-marks';
import { MessageText } from './message-text';

/** An answer that was read out, with the part that the person didn't hear set apart. */
function SpokenText({ message }: { message: Message }) {
  const { content, meta, author } = message;
  const heard = meta?.voice_heard;
  if (author.type !== 'agent' || typeof heard !== 'string') return <MessageText message={message} />;
  const end = heardEnd(content, heard);
  // White space at the end doesn't count as unheard: "Hello there. " has 13 characters, but an end
  // of 12 already shows it whole.
  if (end !== null && end >= content.trimEnd().length) return <MessageText message={message} />;
  const label = <span className="msg-hint">{translate('chat.notHeard')}</span>;
  // Without a position to cut at, the whole text stays together and the label follows it.
  if (end === null) {
    return (
      <>
        <MessageText message={message} />
        {label}
      </>
    );
  }
  // At an end of 0 nothing was heard, so the upper part is left out. At 5, "Hello there." splits
  // into "Hello" and "there.".
  return (
    <>
      {end > 0 && <MessageText message={message} text={content.slice(0, end)} />}
      <div className="msg-unheard">
        {label}
        <MessageText message={message} text={content.slice(end).trim()} />
      </div>
    </>
  );
}

export interface MessageBodyProps {
  message: Message;
  answeredInChat: boolean;
}

export function MessageBody({ message, answeredInChat }: MessageBodyProps) {
  const card = bodyCardOf(message, { answeredInChat });
  const attachments = message.attachments ?? [];
  // A card hides the text unless it sets `withText`.
  const text: ReactNode = message.content && (!card || card.withText) && <SpokenText message={message} />;
  return (
    <>
      {text}
      {card?.node}
      {message.edited_at && <span className="msg-edited"> ({translate('chat.edited')})</span>}
      {attachments.length > 0 && <MessageAttachments message={message} attachments={attachments} />}
      <DeletedFilesMark m={message} />
    </>
  );
}
