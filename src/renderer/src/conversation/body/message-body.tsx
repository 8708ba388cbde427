/*
 * Puts together what a message shows: its text, a card, the edited mark, attachments and marks for
 * deleted files. The card is determined first, because it decides whether the text appears beside
 * it and which attachments are left to list. Text of an answer that was read out is split where
 * the person stopped hearing it. If there is nothing to show, a hint takes its place.
 */
import { type ReactNode, useMemo } from 'react';
import { MessageAttachments } from '@/attachments/message-attachments';
import type { Message } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import type { PseudoOptions } from '@/rich-text/markdown-context';
import { deletedAttachments } from '@/rules/message-rules';
import { heardEnd } from './agent-text';
import { type BodyView, bodyCardOf } from './body-cards';
import { DeletedFilesMark } from './deleted-marks';
import { MessageText } from './message-text';
import { unknownCardName } from './unknown-cards';

/** Shows an answer that was read out, and sets apart what the person didn't hear. */
function SpokenText({ message, marks }: Pick<MessageBodyProps, 'message' | 'marks'>) {
  const { content, meta, author } = message;
  const heard = meta?.voice_heard;
  if (author.type !== 'agent' || typeof heard !== 'string')
    return <MessageText message={message} marks={marks} />;
  const end = heardEnd(content, heard);
  // Trailing white space doesn't count as unheard. For “Yes. No.” and a final line break, an end
  // of 8 shows the plain text, while an end of 4 shows “Yes.” and sets “No.” apart.
  if (end !== null && end >= content.trimEnd().length) return <MessageText message={message} marks={marks} />;
  const label = <span className="msg-hint">{translate('chat.notHeard')}</span>;
  // Without a known end the text can't be split, so it is shown whole, with the label below it.
  if (end === null) {
    return (
      <>
        <MessageText message={message} marks={marks} />
        {label}
      </>
    );
  }
  // An end of 0 leaves out the heard part, and the whole text is set apart.
  return (
    <>
      {end > 0 && <MessageText message={message} marks={marks} text={content.slice(0, end)} />}
      <div className="msg-unheard">
        {label}
        <MessageText message={message} marks={marks} text={content.slice(end).trim()} />
      </div>
    </>
  );
}

/** Shown for a card that this version doesn't know, so that its message isn't empty. */
function UnknownCard({ message }: { message: Message }) {
  const what = unknownCardName(message);
  return (
    <span className="msg-hint">{what ? translate('chat.cantShow', { what }) : translate('chat.noText')}</span>
  );
}

interface MessageBodyProps extends BodyView {
  message: Message;
  marks?: PseudoOptions;
}

export function MessageBody({ message, marks, answeredInChat, chart }: MessageBodyProps) {
  // Hovering a row renders it again, which must not render a chart again.
  const card = useMemo(
    () => bodyCardOf(message, { answeredInChat, chart }),
    [message, answeredInChat, chart],
  );
  // Leaves out attachments that the card shows itself, which would otherwise appear twice.
  const attachments = (message.attachments ?? []).filter(({ id }) => !card?.holds?.includes(id));
  const hasText = message.content.trim() !== '';
  const text: ReactNode = hasText && (!card || card.withText) && (
    <SpokenText message={message} marks={marks} />
  );
  // Deleted attachments count as something to show, because their marks appear below.
  const empty = !hasText && !card && attachments.length === 0 && deletedAttachments(message).length === 0;
  return (
    <>
      {text}
      {empty && <UnknownCard message={message} />}
      {card?.node}
      {message.edited_at && <span className="msg-edited"> ({translate('chat.edited')})</span>}
      {attachments.length > 0 && <MessageAttachments message={message} attachments={attachments} />}
      <DeletedFilesMark m={message} />
    </>
  );
}
