import { readQuestion } from 'bolm-ui/chat/question-card';
import type { ReactNode } from 'react';
import type { Message } from '@/store/records';
import { MailDraftCard, readMailDraft } from './mail-draft-card';
import { QuestionMessageCard } from './question-message-card';

interface BodyCard {
  node: ReactNode;
  /** The message's text stands above the card; else the card says it all. */
  withText: boolean;
}

/** Gives a card for the messages that carry what it shows, and null for all others; it must never throw. */
export type BodyCardReader = (message: Message, view: { answeredInChat: boolean }) => BodyCard | null;

const mailDraft: BodyCardReader = ({ meta }) => {
  const draft = readMailDraft(meta?.mail_draft);
  return draft && { node: <MailDraftCard draft={draft} />, withText: false };
};

const question: BodyCardReader = (message, view) => {
  const asked = message.author.type === 'agent' ? readQuestion(message.meta?.question) : null;
  return (
    asked && { node: <QuestionMessageCard message={message} question={asked} {...view} />, withText: false }
  );
};

/**
 * What a message can carry in place of plain text. The first card that fits is shown; a message whose card is
 * missing here shows its text.
 */
const readers: BodyCardReader[] = [mailDraft, question];

export const bodyCardOf: BodyCardReader = (message, view) => {
  for (const read of readers) {
    const card = read(message, view);
    if (card) return card;
  }
  return null;
};
